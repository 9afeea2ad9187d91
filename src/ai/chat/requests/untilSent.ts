import type { Messenger } from '../../../messaging/index.ts'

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
    const look = () => {
      const { messages, history } = store.getState()
      const shown = messages[roomId] ?? []
      const message = shown.find(({ id }) => id === messageId)
      if (!message && !history[roomId]?.ready) return // the room is only just opening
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
      signal?.removeEventListener('abort', stop)
      resolve(isThere)
    }
    const stopListening = store.subscribe(look)
    signal?.addEventListener('abort', stop)
    look()
  })
