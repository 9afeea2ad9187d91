export { type Cloud, CloudProvider, useCloud } from './CloudProvider.tsx'
export { createCloud } from './createCloud.ts'
