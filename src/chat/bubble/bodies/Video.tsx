import type { Body } from './body.ts'
import { FileName } from './FileName.tsx'

export const video: Body = { frameOf: () => 'bubble', View: FileName }
