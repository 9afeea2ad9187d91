import type { CloudMethods } from '../contract.ts'
import { type Method, type MethodsOf, read } from '../method.ts'

const service: MethodsOf<'capabilities'> = {
  // hides bots and channels in the page until all of them answer
  capabilities: read(async () => ({ enabled: false })),
}

/** What a signed-in person can ask for, by name. */
export const methods: Partial<Record<keyof CloudMethods, Method<unknown>>> = { ...service }
