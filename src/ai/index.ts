export type * from './data/index.ts'
export { type LoadAi, useAi } from './AiProvider.tsx'
export { type Ai, createAi } from './createAi.ts'
