import type { Body } from './body.ts'
import { FileName } from './FileName.tsx'

export const document: Body = { frameOf: () => 'bubble', View: FileName }
