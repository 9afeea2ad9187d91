export { createPerson, type Person } from './person.ts'
export { createMemoryStore } from './stores.ts'
export type { Fate } from './network.ts'
export { createRandom } from './random.ts'
