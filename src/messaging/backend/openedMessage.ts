// Turns a sealed row into the message that screens show.
import { decryptMessage } from '../crypto/index.ts'
import { carriers } from '../kinds/index.ts'
import { parsePayload, type AttachmentPayload } from '../payloads/index.ts'
import type { Attachment, Message } from '../types.ts'
import { envelopeOf, type MessageRow } from './rows.ts'

export const UNREADABLE = 'Не удалось расшифровать сообщение'

/** Stands where a message is that won't open. */
export const unreadableMessage = (row: MessageRow): Message => ({
  id: row.id,
  conversationId: row.conversation_id,
  senderId: row.sender_id,
  plaintext: UNREADABLE,
  kind: row.kind,
  createdAt: row.created_at,
  editedAt: row.edited_at ?? undefined,
  expiresAt: row.expires_at ?? undefined,
  status: 'sent',
  replyToId: row.reply_to_id ?? undefined,
})

/** Null when this key doesn't open it. */
export function openedMessage(row: MessageRow, key: Uint8Array): Message | null {
  // What the row tells without a key is the base for each form below; the later spreads replace
  // `plaintext` and add the rest.
  const message = unreadableMessage(row)
  let plain: string
  try {
    plain = decryptMessage(envelopeOf(row), key, { conversationId: row.conversation_id, messageId: row.id })
  } catch {
    // Null rather than the unreadable text, so that `open` in `messages.ts` can ask for a better
    // key first and fall back only after that.
    return null
  }
  // Stands outside the `try` on purpose of meaning: null says only that decrypting failed, so an
  // error thrown here would reach the caller instead of starting a search for another key.
  const payload = parsePayload(plain)
  if (payload.form === 'attachment') {
    const { label, forwardedFrom, agent } = payload.attachment
    // May be undefined when the row lacks its file fields; the message then still shows its label.
    const attachment = attachmentOf(row, payload.attachment)
    return { ...message, plaintext: label, forwardedFrom, agent, attachment }
  }
  if (payload.form === 'text') {
    return { ...message, plaintext: payload.text, forwardedFrom: payload.forwardedFrom }
  }
  const { text, agent, activity, browserAction } = payload
  return { ...message, plaintext: text, agent, agentActivity: activity, browserAction }
}

function attachmentOf(row: MessageRow, payload: AttachmentPayload): Attachment | undefined {
  // The path, nonce and aad are of use only together, so one that is null or empty leaves the
  // message without an attachment.
  if (!row.attachment_path || !row.attachment_nonce || !row.attachment_aad) return undefined
  // A row of kind 'text' may carry a file too. It counts as an image, and `carriers` is then asked
  // under 'image' as well.
  const kind = row.kind === 'text' ? 'image' : row.kind
  return {
    id: row.id,
    kind,
    encryptedPath: row.attachment_path,
    encryptedNonce: row.attachment_nonce,
    encryptedAad: row.attachment_aad,
    mimeType: payload.mimeType,
    size: payload.size,
    width: payload.width,
    height: payload.height,
    durationMs: payload.durationMs,
    caption: payload.caption,
    hasAudio: payload.hasAudio,
    soundtrack: payload.soundtrack,
    ...carriers[kind].takes?.(payload, row.id),
  }
}
