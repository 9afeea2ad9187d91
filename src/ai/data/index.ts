export type * from './records/index.ts'
export * from './catalogue/index.ts'
export type { AiDataEnvironment } from './foundation/index.ts'
export { type AiPlatformRepository, createAiPlatformRepository } from './repository.ts'
