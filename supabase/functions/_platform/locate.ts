import { lookup } from 'node:dns/promises'
import { isIP } from 'node:net'
import { isPublicAddress } from './public-addresses.ts'

export type Resolve = (host: string) => Promise<string[]>

export const resolveName: Resolve = async (host) =>
  (await lookup(host, { all: true })).map(({ address }) => address)

/** An address of a stranger that leads nowhere, or into somebody's own network. */
export class NotPublic extends Error {
  readonly code = 'NOT_PUBLIC'
}

/**
 * The number to connect to for an address that a stranger named. A name may lead anywhere, and elsewhere a moment later:
 * so it is looked up once, checked, and this very number is the one to use.
 */
export async function locate(url: URL, resolve?: Resolve): Promise<string> {
  if (url.protocol !== 'https:' || url.username || url.password) throw new NotPublic()
  return locateHost(url.hostname.replace(/^\[|\]$/g, ''), resolve)
}

/** The same for a server that is no web site. */
export async function locateHost(host: string, resolve: Resolve = resolveName): Promise<string> {
  const addresses = isIP(host) ? [host] : await resolve(host)
  // one private number among public ones is a trap, not a choice
  if (!addresses.length || !addresses.every(isPublicAddress)) throw new NotPublic()
  return addresses[0]
}
