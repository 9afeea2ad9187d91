// Every sealed record names its place in its additional data. Opening compares it with the place where the
// record was found: a service that passes one record off as another gets nothing opened.
import type { EncryptedEnvelope } from '../types.ts'
import { fromBase64, fromUtf8 } from './bytes.ts'

export type MessagePlace = { conversationId: string; messageId: string }
/** A key copy: for which device, and for what (a conversation, or another id that both sides know). */
export type WrapPlace = { recipientId: string; conversationId: string }

const TITLE = 'group-title'

export const messagePlace = ({ conversationId, messageId }: MessagePlace) =>
  `ruvo|conversation:${conversationId}|message:${messageId}|v:1`

/** Titles are sealed under an id of their own each time, so only the fixed word can be compared. */
export const titlePlace = (sealingId: string) => messagePlace({ conversationId: TITLE, messageId: sealingId })
const ANY_TITLE = /^ruvo\|conversation:group-title\|message:([0-9a-f-]{36})\|v:1$/

export const attachmentPlace = (attachmentId: string) => `ruvo|attachment:${attachmentId}|v:1`

export const wrapPlace = ({ recipientId, conversationId }: WrapPlace) =>
  `ruvo|recipient:${recipientId}|conversation:${conversationId}|v:1`

export class WrongPlaceError extends Error {
  constructor() {
    super('sealed_for_another_place')
    this.name = 'WrongPlaceError'
  }
}

/** The additional data of a record, when it names the expected place. */
export function checkPlace({ aad }: Pick<EncryptedEnvelope, 'aad'>, expected: string): Uint8Array {
  const bytes = fromBase64(aad)
  if (fromUtf8(bytes) !== expected) throw new WrongPlaceError()
  return bytes
}

/** The id under which a title was sealed: no other has the same. */
export const titleName = ({ aad }: Pick<EncryptedEnvelope, 'aad'>) =>
  ANY_TITLE.exec(fromUtf8(fromBase64(aad)))?.[1]

export function checkTitlePlace({ aad }: Pick<EncryptedEnvelope, 'aad'>): Uint8Array {
  const bytes = fromBase64(aad)
  if (!ANY_TITLE.test(fromUtf8(bytes))) throw new WrongPlaceError()
  return bytes
}
