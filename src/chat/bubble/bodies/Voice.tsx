import type { Body } from './body.ts'
import { FileName } from './FileName.tsx'

export const audio: Body = { frameOf: () => 'bubble', View: FileName }
