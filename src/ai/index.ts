export type * from './data/records/index.ts'
