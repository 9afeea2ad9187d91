export type Params = Readonly<Record<string, string | undefined>>

/**
 * The address of a screen: `hrefOf('/chat/[id]', { id, panel: 'people' })` is `/chat/…?panel=people`. Groups such
 * as `(tabs)` may be named, but never show.
 */
export function hrefOf(target: string, params: Params = {}): string {
  const [path = '', ownQuery] = target.split('?')
  const query = new URLSearchParams(ownQuery)
  const inPath = new Set<string>()

  const filled = path.replace(/\/\([^/]+\)/g, '').replace(/\[([^\]]+)\]/g, (_, name: string) => {
    inPath.add(name)
    return encodeURIComponent(params[name] ?? '')
  })
  for (const [name, value] of Object.entries(params))
    if (value !== undefined && !inPath.has(name)) query.set(name, value)

  return (filled || '/') + (query.size ? `?${query}` : '')
}

/** An open chat, be it with people, a bot or a channel. */
export const isOpenChat = (path: string) => /^\/(chat|cloud)\//.test(path)

/** The chats, and whatever a wide window shows beside their list. */
export const isChatsPath = (path: string) => path === '/chats' || isOpenChat(path)
