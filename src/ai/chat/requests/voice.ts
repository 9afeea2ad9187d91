/*
 * Fetches a recording from its local address and returns its bytes as base64 together with the
 * attachment's own MIME type.
 */
import type { AiRunRequest } from '../../../../supabase/functions/_brain/rules/wire.ts'
import type { Attachment } from '../../../messaging/index.ts'
import { base64 } from './images.ts'

export type Voice = NonNullable<AiRunRequest['audio']>

/** A recorded voice message as agents get it. */
export async function readVoice({ localUri, mimeType }: Attachment): Promise<Voice> {
  // A rejected fetch becomes null, so it ends in the same error as a bad status.
  const response = await fetch(localUri!).catch(() => null)
  if (!response?.ok) throw new Error('Не удалось прочитать голосовое сообщение')
  return { data: await base64(new Uint8Array(await response.arrayBuffer())), mimeType }
}
