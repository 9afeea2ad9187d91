import type { Body } from './body.ts'
import { FileName } from './FileName.tsx'

export const videoNote: Body = { frameOf: () => 'bubble', View: FileName }
