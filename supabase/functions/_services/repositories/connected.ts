import { Refusal } from '../../_platform/function.ts'
import type { Platform } from '../../_platform/platform.ts'
import { createConnections } from '../connections.ts'
import { type Author, type Clone, withClone } from './clone.ts'
import { createGithub, type Keys } from './github.ts'

/** What opens a connected repository, and in whose name it is changed. */
export type Access = { repository: string; keys: Keys; author: Author }

/** Whoever calls has checked who may. */
export async function withConnected<T>(
  platform: Platform,
  id: string,
  work: (clone: Clone, author: Author) => Promise<T>,
): Promise<T> {
  const { repository, keys, author } = await open(platform, id).catch((error: unknown) => {
    throw error instanceof Refusal
      ? new Refusal(400, 'К репозиторию больше нет доступа. Подключите его заново.')
      : error
  })
  const remote = createGithub(platform).remoteOf(repository, keys)
  return withClone(remote, (clone) => work(clone, author))
}

async function open(platform: Platform, id: string): Promise<Access> {
  const connections = createConnections(platform)
  const access = await connections.secretsOf<Access>(id)
  const keys = await createGithub(platform).renewed(access.keys)
  if (keys === access.keys) return access
  // the old pair is worth nothing any more
  const renewed = { ...access, keys }
  await connections.reseal(id, renewed)
  return renewed
}
