export { createPerson, type Person } from './person.ts'
export { createMemoryStore } from '../../service/testing/stores.ts'
export type { Fate } from '../../service/testing/network.ts'
export { createRandom } from './random.ts'
