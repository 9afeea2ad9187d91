import type { AiRunRequest } from '../../../../supabase/functions/_brain/rules/wire.ts'
import type { Attachment, Messenger } from '../../../messaging/index.ts'
import { base64 } from './images.ts'

export type Voice = NonNullable<AiRunRequest['audio']>

/** A recorded voice message as agents get it. */
export async function readVoice({ localUri, mimeType }: Attachment): Promise<Voice> {
  const response = await fetch(localUri!).catch(() => null)
  if (!response?.ok) throw new Error('Не удалось прочитать голосовое сообщение')
  return { data: await base64(new Uint8Array(await response.arrayBuffer())), mimeType }
}

/**
 * What it says must not stand above it: a recording takes its time to go. False when it could not, and somebody has
 * deleted it.
 */
export const untilSent = (
  { store }: Pick<Messenger, 'store'>,
  roomId: string,
  messageId: string,
): Promise<boolean> =>
  new Promise((resolve) => {
    let hasFailed = false
    const look = () => {
      const status = store.getState().messages[roomId]?.find(({ id }) => id === messageId)?.status
      if (status === 'sending' || status === 'failed') return void (hasFailed = status === 'failed')
      stopListening()
      resolve(!!status || !hasFailed)
    }
    const stopListening = store.subscribe(look)
    look()
  })
