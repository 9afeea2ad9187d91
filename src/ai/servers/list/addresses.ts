import type { ServerConnection } from '../../data/index.ts'

export const addressOf = ({ username, host, port }: ServerConnection) => `${username}@${host}:${port}`

/** With more servers than this one looks for them by their names. */
export const FEW = 6

export function findServers(servers: readonly ServerConnection[], search: string) {
  const sought = search.trim().toLowerCase()
  return servers.filter(({ name, username, host }) =>
    `${name} ${username}@${host}`.toLowerCase().includes(sought),
  )
}
