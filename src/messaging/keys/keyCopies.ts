// Conversation keys as the service holds them: one copy for each device, readable by that device alone.
import type { SupabaseClient } from '@supabase/supabase-js'

import { codeOf, isMissingFunction } from '../../service/errors.ts'
import { answer, rowsOf } from '../../service/requests.ts'
import { columns, functions, tables } from '../backend/names.ts'
import {
  fromBase64,
  ready,
  unwrapConversationKey,
  wrapConversationKey,
  type WrappedConversationKey,
} from '../crypto/index.ts'
import type { LocalDeviceIdentity } from '../device/index.ts'

export type Device = { id: string; user_id: string; public_key: string }
type MissingCopy = { conversation_id: string; recipient_device_id: string; public_key: string }

type CopyRow = {
  conversation_id: string
  recipient_device_id: string
  ephemeral_public_key: string
  key_ciphertext: string
  nonce: string
  aad: string
}

export type KeyCopies = ReturnType<typeof createKeyCopies>

export function createKeyCopies({ client }: { client: SupabaseClient }) {
  async function conversations(userId: string): Promise<Set<string>> {
    const rows = await answer<{ conversation_id: string }[]>(
      client.from(tables.members).select('conversation_id').eq('user_id', userId).is('left_at', null),
    )
    return new Set(rows.map((row) => row.conversation_id))
  }

  /** In the same order for everybody: of two people who start a chat at once, one is first on every device. */
  async function devicesOf(people: readonly string[]): Promise<Device[]> {
    const rows = await rowsOf<Device>(people, (ids) =>
      client
        .from(tables.devices)
        .select('id,user_id,public_key')
        .in('user_id', ids)
        .is('signed_out_at', null),
    )
    return rows.toSorted((a, b) => (a.id < b.id ? -1 : 1))
  }

  async function everyCopy(userId: string): Promise<MissingCopy[]> {
    const members = await rowsOf<{ conversation_id: string; user_id: string }>(
      [...(await conversations(userId))],
      (ids) =>
        client
          .from(tables.members)
          .select('conversation_id,user_id')
          .in('conversation_id', ids)
          .is('left_at', null),
    )
    const devices = Map.groupBy(
      await devicesOf([...new Set(members.map((member) => member.user_id))]),
      (device) => device.user_id,
    )
    return members.flatMap(({ conversation_id, user_id }) =>
      (devices.get(user_id) ?? []).map(({ id, public_key }) => ({
        conversation_id,
        recipient_device_id: id,
        public_key,
      })),
    )
  }

  return {
    /** This device's own copy: the key, "none", or "unreadable" when it was made for another key pair. */
    async read(
      conversationId: string,
      { id, identity }: LocalDeviceIdentity,
    ): Promise<Uint8Array | 'none' | 'unreadable'> {
      const [row] = await answer<CopyRow[]>(
        client
          .from(tables.keyCopies)
          .select(columns.keyCopy)
          .eq('conversation_id', conversationId)
          .eq('recipient_device_id', id)
          .limit(1),
      )
      if (!row) return 'none'
      await ready()
      const wrapped: WrappedConversationKey = {
        algorithm: 'XChaCha20-Poly1305',
        version: 1,
        ciphertext: row.key_ciphertext,
        nonce: row.nonce,
        aad: row.aad,
        ephemeralPublicKey: row.ephemeral_public_key,
        recipientId: row.recipient_device_id,
        conversationId: row.conversation_id,
      }
      try {
        return unwrapConversationKey(wrapped, identity.privateKey, { recipientId: id, conversationId })
      } catch {
        return 'unreadable'
      }
    },

    /**
     * Wraps the key for one device. False when the service refuses, as for a device that has just left, and for one
     * that claims an impossible public key: a single member must not keep the others from theirs.
     */
    async store(
      conversationId: string,
      key: Uint8Array,
      recipient: { id: string; public_key: string },
      senderDeviceId: string,
    ): Promise<boolean> {
      await ready()
      const place = { recipientId: recipient.id, conversationId }
      let wrapped: WrappedConversationKey
      try {
        wrapped = wrapConversationKey(key, fromBase64(recipient.public_key), place)
      } catch {
        return false
      }
      try {
        await answer(
          client.rpc(functions.storeKeyCopy, {
            target_conversation_id: conversationId,
            target_recipient_device_id: recipient.id,
            target_sender_device_id: senderDeviceId,
            target_ephemeral_public_key: wrapped.ephemeralPublicKey,
            target_key_ciphertext: wrapped.ciphertext,
            target_nonce: wrapped.nonce,
            target_aad: wrapped.aad,
            target_encryption_version: wrapped.version,
          }),
        )
        return true
      } catch (error) {
        if (codeOf(error) === '42501') return false
        throw error
      }
    },

    /** Asks the other devices for a copy. Never fails: whoever needs the key asks again. */
    request: (conversationId: string, deviceId: string): Promise<boolean> =>
      answer<unknown>(
        client.rpc(functions.requestKeyCopy, {
          target_conversation_id: conversationId,
          target_recipient_device_id: deviceId,
        }),
      ).then(
        (recorded) => recorded === true,
        () => false,
      ),

    /** The copies that others lack and this person's devices could make; where the service can't tell, all copies. */
    missing: (userId: string): Promise<MissingCopy[]> =>
      answer<MissingCopy[]>(client.rpc(functions.missingKeyCopies)).catch((error: unknown) => {
        if (isMissingFunction(error)) return everyCopy(userId)
        throw error
      }),

    /** "created" asks the caller to make the key, and nobody else for a minute. */
    async openDirect(personId: string) {
      const [chat] = await answer<{ conversation_id: string; created: boolean }[]>(
        client.rpc(functions.createDirect, { target_user_id: personId }),
      )
      return { id: chat.conversation_id, created: chat.created }
    },

    conversations,
    devicesOf,

    announceDevice: (userId: string, device: { id: string; name: string; publicKey: string }, now: string) =>
      answer(
        client.from(tables.devices).upsert({
          id: device.id,
          user_id: userId,
          name: device.name,
          public_key: device.publicKey,
          push_token: null,
          signed_out_at: null,
          last_seen_at: now,
        }),
      ),
  }
}
