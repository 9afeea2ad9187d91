import type { Body } from './body.ts'
import { FileName } from './FileName.tsx'

export const image: Body = { frameOf: () => 'bubble', View: FileName }
