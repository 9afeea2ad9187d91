import type { Platform, Query } from '../_platform/platform.ts'
import type { BotMethods, CloudMethods } from './contract.ts'
import type { Input } from './input.ts'

export type Actor = { kind: 'user' | 'bot'; id: string }

export type MethodCall = {
  me: Actor
  /** As it came from outside: read it with `input.ts`. */
  params: Input
  /** Inside the transaction of a change. */
  query: Query
  platform: Platform
}

type Answer<Result> = (call: MethodCall) => Promise<Result>
/** `changes`: it runs in a transaction, and only once for each request id. */
export type Method<Result> = { changes?: true; run: Answer<Result> }

export type MethodsOf<Names extends keyof CloudMethods> = { [M in Names]: Method<CloudMethods[M]['result']> }
export type BotMethodsOf<Names extends keyof BotMethods> = { [M in Names]: Method<BotMethods[M]['result']> }

export const read = <Result>(run: Answer<Result>): Method<Result> => ({ run })
export const change = <Result>(run: Answer<Result>): Method<Result> => ({ changes: true, run })
