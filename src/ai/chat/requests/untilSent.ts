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
      const status = store.getState().messages[roomId]?.find(({ id }) => id === messageId)?.status
      if (status === 'sending' || status === 'failed') return void (hasFailed = status === 'failed')
      end(!!status || !hasFailed)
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
