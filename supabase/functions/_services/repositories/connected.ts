import { Refusal } from '../../_platform/function.ts'
import type { Platform } from '../../_platform/platform.ts'
import { createConnections } from '../connections.ts'
import { type Author, type Clone, closed, isClosed, unreachable, withClone } from './clone.ts'
import { createGithub, type Keys } from './github.ts'

/** What opens a connected repository, and in whose name it is changed. */
export type Access = { repository: string; keys: Keys; author: Author }

/** Whoever calls has checked who may. */
export async function withConnected<T>(
  platform: Platform,
  id: string,
  work: (clone: Clone, author: Author) => Promise<T>,
): Promise<T> {
  try {
    const { repository, keys, author } = await open(platform, id)
    const remote = createGithub(platform).remoteOf(repository, keys)
    return await withClone(remote, (clone) => work(clone, author))
  } catch (error) {
    if (isClosed(error)) await createConnections(platform).expire(id)
    throw error
  }
}

async function open(platform: Platform, id: string): Promise<Access> {
  const connections = createConnections(platform)
  const access = await connections.secretsOf<Access>(id)
  try {
    const keys = await createGithub(platform).renewed(access.keys)
    if (keys === access.keys) return access
    const renewed = { ...access, keys }
    await connections.reseal(id, renewed)
    return renewed
  } catch (error) {
    if (!(error instanceof Refusal) || error.status !== 400) throw unreachable()
    // each pair is renewed once: somebody else may just have done it
    const now = await connections.secretsOf<Access>(id)
    if (now.keys.access === access.keys.access) throw closed()
    return now
  }
}
