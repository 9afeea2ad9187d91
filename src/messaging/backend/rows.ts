// The rows of the service as messaging reads them. Times are ISO texts in one form, so they compare as text.
import type { EncryptedEnvelope, GroupRole, MessageKind } from '../types.ts'

export type ConversationRow = {
  id: string
  kind: 'direct' | 'group' | 'saved'
  created_by: string | null
  title_ciphertext: string | null
  title_nonce: string | null
  /**
   * Also serves as a handle: `newGroups.ts` looks for a group by it when an answer got lost, and
   * `unfinishedGroups.ts` derives from it the name under which the key was kept.
   */
  title_aad: string | null
  retention_minutes: number | null
  retention_changed_at: string | null
  avatar_path: string | null
  updated_at: string
}

export type MemberRow = {
  conversation_id: string
  user_id: string
  role: GroupRole
  can_manage_ai_agents: boolean
  can_manage_ai_project: boolean
  notification_sound_muted_indefinitely: boolean
  notification_sound_muted_until: string | null
}

export type ProfileRow = {
  id: string
  handle: string
  display_name: string
  bio?: string | null
  avatar_path: string | null
}

export type AiRoomRow = {
  conversation_id: string
  provider: string
  team_mode: string
  allow_web: boolean
  allow_images: boolean
}

/**
 * Has the three sealed fields that `envelopeOf` takes, but its id is called `message_id` and it
 * has no sender, so it can't stand in for a `MessageRow`.
 */
export type PreviewRow = {
  conversation_id: string
  message_id: string
  kind: MessageKind
  ciphertext: string
  nonce: string
  aad: string
  created_at: string
  expires_at: string | null
}

export type MessageRow = {
  id: string
  conversation_id: string
  sender_id: string
  kind: MessageKind
  ciphertext: string
  nonce: string
  aad: string
  encryption_version: number
  attachment_path: string | null
  attachment_nonce: string | null
  attachment_aad: string | null
  reply_to_id: string | null
  expires_at: string | null
  edited_at: string | null
  /**
   * Pages are ordered by this and then by `id`, which decides between messages of the same moment.
   */
  created_at: string
}

export type MessageHead = Pick<MessageRow, 'id' | 'created_at' | 'edited_at'>

/**
 * Algorithm and version are fixed here; the row's `encryption_version` isn't consulted.
 */
export function envelopeOf({ ciphertext, nonce, aad }: Pick<MessageRow, 'ciphertext' | 'nonce' | 'aad'>) {
  return { algorithm: 'XChaCha20-Poly1305', version: 1, ciphertext, nonce, aad } satisfies EncryptedEnvelope
}

/**
 * The way back into columns: `version` becomes `encryption_version`, and the algorithm is left
 * out, as `envelopeOf` puts it in again.
 */
export function sealedFields({ ciphertext, nonce, aad, version }: EncryptedEnvelope) {
  return { ciphertext, nonce, aad, encryption_version: version }
}
