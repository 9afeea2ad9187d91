/** The two parts of `ruvo-media://cache/<session token>/<media id>`; undefined for anything else. */
export function parseMediaAddress(address: string) {
  if (!URL.canParse(address) || /[?#]/.test(address)) return undefined
  const { protocol, host, username, password, pathname } = new URL(address)
  const [, token, id] = /^\/([0-9a-f]{64})\/([0-9a-f]{64})$/.exec(pathname) ?? []
  if (protocol !== 'ruvo-media:' || host !== 'cache' || username || password || !token || !id)
    return undefined
  return { token, id }
}
