import type { Body } from './body.ts'
import { FileName } from './FileName.tsx'

export const sticker: Body = { frameOf: () => 'bubble', View: FileName }
