import type { Messenger } from '../../../messaging/index.ts'

/** For one that this page has never seen: its room is only just opening, or another computer still sends it. */
const UNSEEN_MS = 15_000

/**
 * What a message leads to must not stand above it, and it may take its time to go. False when it could not and somebody
 * has deleted it, or when nobody waits any more.
 */
export const untilSent = (
  { store }: Pick<Messenger, 'store'>,
  roomId: string,
  messageId: string,
  signal?: AbortSignal,
): Promise<boolean> =>
  new Promise((resolve) => {
    let hasFailed = false
    let wasSeen = false
    const look = () => {
      const shown = store.getState().messages[roomId] ?? []
      const message = shown.find(({ id }) => id === messageId)
      wasSeen ||= !!message
      if (!wasSeen) return
      const album = message?.attachment?.album?.items.map((item) => item.messageId) ?? []
      const statuses = shown.flatMap(({ id, status }) =>
        id === messageId || album.includes(id) ? status : [],
      )
      if (statuses.includes('failed')) return void (hasFailed = true)
      if (statuses.includes('sending')) return void (hasFailed = false)
      end(!!message || !hasFailed)
    }
    const stop = () => end(false)
    function end(isThere: boolean) {
      stopListening()
      clearTimeout(timer)
      signal?.removeEventListener('abort', stop)
      resolve(isThere)
    }
    const stopListening = store.subscribe(look)
    const timer = setTimeout(() => wasSeen || end(true), UNSEEN_MS)
    signal?.addEventListener('abort', stop)
    look()
  })
