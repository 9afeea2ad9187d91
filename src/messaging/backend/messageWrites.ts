// Puts sealed messages into the service and changes them there. An answer may get lost on the way, so a write
// that seems to have failed is looked for before it counts as failed.
import type { SupabaseClient } from '@supabase/supabase-js'

import { withRequestDeadline } from '../../service/deadlines.ts'
import { codeOf } from '../../service/errors.ts'
import { answer, rowsOf } from '../../service/requests.ts'
import type { EncryptedEnvelope, Message, MessageKind } from '../types.ts'
import { edgeFunctions, tables } from './names.ts'
import { sealedFields, type MessageRow } from './rows.ts'

export type EncryptedMessageInput = {
  id: string
  conversationId: string
  senderId: string
  kind: MessageKind
  envelope: EncryptedEnvelope
  attachmentPath?: string
  attachmentNonce?: string
  attachmentAad?: string
  replyToId?: string
  /** What an agent's message delivers: the service takes one message for each. */
  source?: MessageSource
}

export type MessageSource = { taskId: string } | { operationId: string } | { videoJobId: string }

/** When the service took each message, by its id: the time that counts for everybody. */
type MessageTimes = ReadonlyMap<string, Pick<Message, 'createdAt' | 'expiresAt'>>

/** It was deleted meanwhile, here or elsewhere. */
export class MessageGoneError extends Error {
  constructor() {
    super('Сообщение не изменено. Оно удалено или недоступно.')
  }
}

export type MessageWrites = ReturnType<typeof createMessageWrites>

const TIMES = 'id,created_at,expires_at'
const EDIT_DEADLINE_MS = 15_000
const BETWEEN_NOTICES_MS = 2000
/** Other texts wait behind this look. When it finds nothing out, the message is simply sent again. */
const LOOK_MS = 4000

export function createMessageWrites({
  client,
  removeMedia,
}: {
  client: SupabaseClient
  /** Removes files of the media store by their paths. */
  removeMedia: (paths: string[]) => Promise<unknown>
}) {
  /** Chats that were just announced, with what came since. */
  const announcing = new Map<string, EncryptedMessageInput | null>()

  async function insert(inputs: readonly EncryptedMessageInput[]): Promise<MessageTimes> {
    const rows = inputs.map(rowOf)
    try {
      const inserted = client.from(tables.messages).insert(rows.length === 1 ? rows[0] : rows)
      const stored = await answer<MessageRow[]>(inserted.select(TIMES))
      void announce(inputs[0])
      return timesOf(stored)
    } catch (error) {
      // Whatever bears an id of ours was sent by us, and perhaps edited since.
      const stored = await find(rows, codeOf(error) === '23505').catch(() => undefined)
      if (!stored) throw error
      return timesOf(stored)
    }
  }

  /** The rows as they stand at the service; undefined unless all of them do. */
  async function find(rows: ReturnType<typeof rowOf>[], byId: boolean): Promise<MessageRow[] | undefined> {
    const names = [...Object.keys(rows[0]), 'created_at', 'expires_at'].join()
    const ids = rows.map((row) => row.id)
    const look = client.from(tables.messages).select(names).in('id', ids).retry(false)
    const stored = await answer<MessageRow[]>(look, LOOK_MS)
    const isThere = (row: ReturnType<typeof rowOf>) =>
      stored.some((other) =>
        Object.entries(byId ? { id: row.id } : row).every(
          ([name, value]) => Reflect.get(other, name) === value,
        ),
      )
    return rows.every(isThere) ? stored : undefined
  }

  /**
   * Asks for a notice on devices that sleep. It names the message and never says what stands in it, so the
   * newest of a burst speaks for all.
   */
  async function announce(message: EncryptedMessageInput) {
    const { conversationId } = message
    if (announcing.has(conversationId)) return void announcing.set(conversationId, message)
    for (
      let next: EncryptedMessageInput | null = message;
      next;
      next = announcing.get(conversationId) ?? null
    ) {
      announcing.set(conversationId, null)
      const body = { conversationId, messageId: next.id, preview: '' }
      await withRequestDeadline((signal) =>
        client.functions.invoke(edgeFunctions.sendPush, { body, signal }),
      ).catch(() => {}) // nobody waits for a notice
      await new Promise((resolve) => setTimeout(resolve, BETWEEN_NOTICES_MS))
    }
    announcing.delete(conversationId)
  }

  return {
    /** Whether all of them stand at the service. */
    async areSent(ids: readonly string[]): Promise<boolean> {
      const look = client.from(tables.messages).select('id').in('id', ids)
      return (await answer<{ id: string }[]>(look, LOOK_MS)).length === ids.length
    },

    /** False when the chat has a message for the same result already, from another page. */
    async insertResult(input: EncryptedMessageInput & { source: MessageSource }): Promise<boolean> {
      try {
        await insert([input])
        return true
      } catch (error) {
        if (codeOf(error) !== '23505') throw error
        return false
      }
    },

    insertEncryptedMessage: (input: EncryptedMessageInput) => insert([input]),

    /** An album: all of it, or nothing. */
    async insertEncryptedMessageBatch(inputs: readonly EncryptedMessageInput[]) {
      const distinct = (name: 'id' | 'conversationId' | 'senderId') =>
        new Set(inputs.map((input) => input[name])).size
      const sound = distinct('conversationId') === 1 && distinct('senderId') === 1
      if (!sound || inputs.length > 10 || distinct('id') !== inputs.length)
        throw new Error('message_batch_invalid')
      return insert(inputs)
    },

    async updateEncryptedMessage(edit: {
      id: string
      senderId: string
      envelope: EncryptedEnvelope
      editedAt: string
    }) {
      const values = { ...sealedFields(edit.envelope), edited_at: edit.editedAt }
      const names = ['id', ...Object.keys(values)].join()
      const matches = (row: Partial<MessageRow> | undefined) =>
        !!row &&
        row.ciphertext === values.ciphertext &&
        row.nonce === values.nonce &&
        row.aad === values.aad &&
        Date.parse(row.edited_at ?? '') === Date.parse(values.edited_at)

      const deadline = Date.now() + EDIT_DEADLINE_MS
      let failure: unknown
      try {
        const changed = await answer<MessageRow[]>(
          client
            .from(tables.messages)
            .update(values)
            .eq('id', edit.id)
            .eq('sender_id', edit.senderId)
            .is('deleted_at', null)
            .select(names),
          EDIT_DEADLINE_MS,
        )
        if (matches(changed[0])) return
      } catch (error) {
        failure = error
      }
      const [row] = await answer<MessageRow[]>(
        client
          .from(tables.messages)
          .select(names)
          .eq('id', edit.id)
          .eq('sender_id', edit.senderId)
          .retry(false),
        Math.max(1, deadline - Date.now()),
      ).catch((error: unknown) => {
        throw failure ?? error
      })
      if (!matches(row)) throw failure ?? new MessageGoneError()
    },

    async deleteEncryptedMessages(request: {
      ids: readonly string[]
      senderId: string
      attachmentPaths: readonly string[]
    }) {
      const ids = new Set(request.ids.filter(Boolean))
      const deleted = await rowsOf<{ id: string }>(ids, (slice) =>
        client.from(tables.messages).delete().in('id', slice).eq('sender_id', request.senderId).select('id'),
      )
      for (const { id } of deleted) ids.delete(id)
      // What another device deleted before is gone all the same; what still stands there was refused.
      const left = await rowsOf(ids, (slice) => client.from(tables.messages).select('id').in('id', slice))
      if (left.length) throw new Error('Сообщение не удалено с сервера. Повторите попытку.')
      discard(request.attachmentPaths)
    },

    async setEncryptedMessageReaction(reaction: { messageId: string; userId: string; emoji?: string }) {
      const table = client.from(tables.reactions)
      const { messageId, userId, emoji } = reaction
      await answer(
        emoji
          ? table.upsert(
              { message_id: messageId, user_id: userId, emoji },
              { onConflict: 'message_id,user_id' },
            )
          : table.delete().eq('message_id', messageId).eq('user_id', userId),
      )
    },

    /** Files that no message names any more; the service sweeps up what stays behind. */
    discard,
  }

  function discard(paths: readonly (string | undefined)[]) {
    const named = new Set(paths.filter((path) => path !== undefined))
    if (named.size) void removeMedia([...named]).catch(() => {})
  }
}

const timesOf = (rows: readonly MessageRow[]): MessageTimes =>
  new Map(rows.map((row) => [row.id, { createdAt: row.created_at, expiresAt: row.expires_at ?? undefined }]))

function rowOf(input: EncryptedMessageInput) {
  return {
    id: input.id,
    conversation_id: input.conversationId,
    sender_id: input.senderId,
    kind: input.kind,
    ...sealedFields(input.envelope),
    attachment_path: input.attachmentPath ?? null,
    attachment_nonce: input.attachmentNonce ?? null,
    attachment_aad: input.attachmentAad ?? null,
    reply_to_id: input.replyToId ?? null,
    ...(input.source && sourceOf(input.source)),
  }
}

const sourceOf = (source: MessageSource) =>
  'taskId' in source
    ? { source_ai_brain_task_id: source.taskId }
    : 'operationId' in source
      ? { source_ai_brain_operation_id: source.operationId }
      : { source_ai_video_job_id: source.videoJobId }
