// Not translated yet.
export * from '../../en/ai/index.ts'
