// Loads every chat of the signed-in person, and the newest message of each as a preview.
import type { SupabaseClient } from '@supabase/supabase-js'

import { inLanes } from '../../lib/work/inLanes.ts'
import { answer, rowsOf } from '../../service/requests.ts'
import { decryptMessage, decryptTitle } from '../crypto/index.ts'
import { varietyOf } from '../kinds/index.ts'
import { parsePayload, payloadPreview } from '../payloads/index.ts'
import type { Conversation, ConversationAiRoom, GroupMember, MessageVariety, Profile } from '../types.ts'
import { columns, functions, tables } from './names.ts'
import { UNREADABLE } from './openedMessage.ts'
import {
  envelopeOf,
  type AiRoomRow,
  type ConversationRow,
  type MemberRow,
  type PreviewRow,
  type ProfileRow,
} from './rows.ts'

export type ConversationPreview = {
  plaintext: string
  kind: MessageVariety
  createdAt: string
  expiresAt?: string
}

export type ConversationList = ReturnType<typeof createConversationList>

/** Stands where a chat has nothing to preview. */
export const EMPTY_PREVIEW = 'Защищённый чат'
/**
 * Shown when neither `keyOf` nor `keyOfUnfinished` gave a key.
 */
const KEY_MISSING_PREVIEW = 'Ключ ожидает устройство'

/**
 * How long a person counts as online after the latest sign of life from one of their devices.
 */
const ONLINE_MS = 90_000
/** Chats that are loaded together, and how many such parts at once: a slow line has them to share. */
const PART = 100
const LANES = 3

/**
 * Splits by what a reader sees as one character, so an emoji made of several code points isn't cut
 * in half.
 */
const characters = new Intl.Segmenter()
/** Most titles begin with letters that nothing joins: the segmenter would take long for thousands of chats. */
const TWO_PLAIN = /^[\wА-яЁё ]{2}(?=[\wА-яЁё ]|$)/

/** Stands in the circle while there is no picture. */
export function avatarLetters(title: string): string {
  // The pattern also looks at what follows the two letters. "Анна" gives "АН" at once, but "Ae"
  // followed by a combining accent doesn't match, because the accent belongs to the "e"; the
  // segmenter then keeps them together. A title of one letter goes there too and gives that
  // letter.
  const plain = TWO_PLAIN.exec(title)
  if (plain) return plain[0].toUpperCase()
  const [first, second] = characters.segment(title)
  return ((first?.segment ?? '') + (second?.segment ?? '')).toUpperCase()
}

/**
 * Loading goes from memberships to parts of chats, and for each part from rows, members and
 * profiles to finished conversations. The three collections below live as long as the returned
 * object and link its methods: a load fills what `isHidden` and `hasOnlyMoved` answer from.
 */
export function createConversationList({
  client,
  userId,
  keyOf,
  keyOfUnfinished,
  avatarUrls,
  now,
  showsAiRooms = false,
}: {
  client: SupabaseClient
  userId: string
  /**
   * Null means that there is no key here, and the chat is still listed. A rejection isn't caught
   * in this code and fails the whole load.
   */
  keyOf: (conversationId: string) => Promise<Uint8Array | null>
  keyOfUnfinished: (row: ConversationRow) => Promise<Uint8Array | null>
  avatarUrls: (paths: (string | null)[]) => Promise<ReadonlyMap<string, string>>
  now: () => number
  showsAiRooms?: boolean
}) {
  /** The newest preview of each chat, so that a refresh opens only what changed. */
  const opened = new Map<string, { ciphertext: string; preview: ConversationPreview }>()
  // Rows as they were last loaded, hidden chats included; `hasOnlyMoved` compares against them.
  const loadedRows = new Map<string, ConversationRow>()
  // Chats with an AI room, unless `showsAiRooms` is set. Each load of a chat's row decides anew
  // whether it belongs here.
  const hidden = new Set<string>()

  async function activeIds(): Promise<string[]> {
    const rows = await answer<{ conversation_id: string }[]>(
      client.from(tables.members).select('conversation_id').eq('user_id', userId).is('left_at', null),
    )
    // "In no chat" is believed only from a living session: whoever reads it forgets chats and unsent messages.
    if (!rows.length) await confirmSession()
    return rows.map((row) => row.conversation_id)
  }

  // A missing session fails as well, since its user id is then undefined and can't equal `userId`.
  async function confirmSession() {
    const { data, error } = await client.auth.getSession()
    if (error || data.session?.user.id !== userId) throw new Error('session_lapsed')
  }

  async function conversationRows(ids: readonly string[]): Promise<ConversationRow[]> {
    const rows = await rowsOf<ConversationRow>(ids, (slice) =>
      client.from(tables.conversations).select(columns.conversation).in('id', slice),
    )
    if (rows.length === ids.length) return rows
    // Some may have been deleted between the two reads; any other gap is a failed load, not a shorter list.
    const found = new Set(rows.map((row) => row.id))
    const still = await activeIds()
    if (still.some((id) => !found.has(id))) throw new Error('Не удалось загрузить чаты')
    return rows
  }

  // Profiles and devices are read side by side. Pictures of people and of groups are then asked
  // for in one call, which is why `urls` is handed back along with the profiles.
  async function profilesOf(members: readonly MemberRow[], groupPictures: (string | null)[]) {
    const ids = new Set(members.map((row) => row.user_id))
    const [rows, devices] = await Promise.all([
      rowsOf<ProfileRow>(ids, (slice) =>
        client.from(tables.profiles).select(columns.profile).in('id', slice),
      ),
      rowsOf<{ user_id: string; last_seen_at: string | null }>(ids, (slice) =>
        client.from(tables.devices).select('user_id,last_seen_at').in('user_id', slice),
      ),
    ])
    const urls = await avatarUrls([...rows.map((row) => row.avatar_path), ...groupPictures])
    const seen = new Map<string, string>()
    for (const { user_id, last_seen_at } of devices) {
      // Keeps the latest time over all devices of a person. Times are compared as text, so they
      // must share one format and offset.
      if (last_seen_at && last_seen_at > (seen.get(user_id) ?? '')) seen.set(user_id, last_seen_at)
    }
    const profiles = new Map(
      rows.map((row): [string, Profile] => {
        // Undefined when no device was ever seen, and the person is then offline. Last seen at
        // 12:00:00, they are online at 12:01:29 and no longer at 12:01:30.
        const lastSeenAt = seen.get(row.id)
        return [
          row.id,
          {
            id: row.id,
            handle: row.handle,
            displayName: row.display_name,
            bio: row.bio ?? undefined,
            avatarUrl: urls.get(row.avatar_path ?? ''),
            lastSeenAt,
            isOnline: !!lastSeenAt && Date.parse(lastSeenAt) > now() - ONLINE_MS,
          },
        ]
      }),
    )
    return { profiles, urls }
  }

  // Opens the sealed title when the key and all three sealed parts are there. Otherwise the kind
  // of the chat decides what stands in its place.
  async function titleOf(row: ConversationRow, members: GroupMember[], key: Uint8Array | null) {
    const { title_ciphertext: ciphertext, title_nonce: nonce, title_aad: aad } = row
    if (key && ciphertext && nonce && aad) {
      try {
        return decryptTitle(envelopeOf({ ciphertext, nonce, aad }), key)
      } catch {
        // An error let through here would reject the `Promise.all` of `conversationsOf`, and one
        // unreadable title would cost the whole list.
        return 'Не удалось расшифровать название'
      }
    }
    // The other person may have left or have no loaded profile; then the general name has to do.
    if (row.kind === 'direct') return members.find(({ id }) => id !== userId)?.displayName ?? 'Личный чат'
    return row.kind === 'saved' ? 'Заметки' : 'Зашифрованный чат'
  }

  /** What people look at first comes first. */
  async function newestFirst(ids: string[]): Promise<string[]> {
    // One part holds them all, and the finished list is sorted anyway.
    if (ids.length <= PART) return ids
    const newest = client
      .from(tables.conversations)
      .select('id')
      .order('updated_at', { ascending: false })
      .limit(PART)
    const rows = await answer<{ id: string }[]>(newest)
    const active = new Set(ids)
    // The query doesn't ask for memberships, so other ids are filtered out. A set keeps the first
    // place of an id: with c, x, a as the newest and a, b, c as one's own chats, the order becomes
    // c, a, b.
    return [...new Set([...rows.map(({ id }) => id).filter((id) => active.has(id)), ...ids])]
  }

  /** Everything about these chats; those that no list shows are left out. */
  async function conversationsOf(ids: readonly string[]): Promise<Conversation[]> {
    // If one of the three reads fails, the part fails: members or AI rooms are never silently left
    // out.
    const [rows, members, aiRooms] = await Promise.all([
      conversationRows(ids),
      rowsOf<MemberRow>(ids, (slice) =>
        client
          .from(tables.members)
          .select(columns.member)
          .in('conversation_id', slice)
          .is('left_at', null)
          .order('joined_at') // nobody changes places after a reload
          .order('user_id'),
      ),
      rowsOf<AiRoomRow>(ids, (slice) =>
        client.from(tables.aiRooms).select(columns.aiRoom).in('conversation_id', slice),
      ),
    ])
    const { profiles, urls } = await profilesOf(
      members,
      rows.map((row) => row.avatar_path),
    )
    const membersOf = Map.groupBy(members, (row) => row.conversation_id)
    const aiRoomOf = new Map(aiRooms.map((row) => [row.conversation_id, aiRoom(row)]))

    async function conversation(row: ConversationRow): Promise<Conversation> {
      const memberRows = membersOf.get(row.id) ?? []
      // Undefined if one left between the reads; all rights that depend on it are then false.
      const own = memberRows.find((member) => member.user_id === userId)
      // A member without a loaded profile is dropped, and `memberCount` counts those who remain.
      const people = memberRows.flatMap((member): GroupMember[] => {
        const profile = profiles.get(member.user_id)
        return profile ? [{ ...profile, ...rightsOf(member) }] : []
      })
      // The second source is asked only when the first has nothing.
      const key = (await keyOf(row.id)) ?? (await keyOfUnfinished(row))
      const title = await titleOf(row, people, key)
      const manages = own?.role === 'owner' || own?.role === 'admin'
      const isGroup = row.kind === 'group'
      // A direct chat shows the picture of the other person, not one of its own row.
      const other = row.kind === 'direct' ? people.find((member) => member.id !== userId) : undefined
      // `isMuted` is worked out from this at loading time and doesn't change by itself when the
      // time passes, so the time is handed on too.
      const mutedUntil = own?.notification_sound_muted_until ?? undefined
      // A "saved" chat gets the type "group" too, but `isGroup` goes by the row's kind, so the
      // rights over members and AI stay off for it. `keyMissing` is true or undefined, never
      // false.
      return {
        id: row.id,
        type: row.kind === 'direct' ? 'direct' : 'group',
        title,
        avatar: avatarLetters(title),
        avatarPath: row.avatar_path ?? undefined,
        avatarUrl: other ? other.avatarUrl : urls.get(row.avatar_path ?? ''),
        memberCount: people.length,
        isMuted:
          !!own?.notification_sound_muted_indefinitely || (!!mutedUntil && Date.parse(mutedUntil) > now()),
        notificationSoundMutedIndefinitely: !!own?.notification_sound_muted_indefinitely,
        notificationSoundMutedUntil: mutedUntil,
        unreadCount: 0,
        updatedAt: row.updated_at,
        keyMissing: !key || undefined,
        lastMessage: key ? EMPTY_PREVIEW : KEY_MISSING_PREVIEW,
        retentionMinutes: row.retention_minutes ?? undefined,
        retentionChangedAt: row.retention_changed_at ?? undefined,
        ownerId: row.created_by ?? undefined,
        canManageRetention: row.kind === 'direct' || manages,
        canManageMembers: isGroup && manages,
        canManageAiAgents: isGroup && (manages || !!own?.can_manage_ai_agents),
        canManageAiProject: isGroup && (manages || !!own?.can_manage_ai_project),
        members: people,
        aiRoom: aiRoomOf.get(row.id),
      }
    }

    // Must run before the filter below, which reads `hidden`. A chat that has lost its AI room
    // comes back into the list here.
    for (const row of rows) {
      loadedRows.set(row.id, row)
      if (aiRoomOf.has(row.id) && !showsAiRooms) hidden.add(row.id)
      else hidden.delete(row.id)
    }
    return Promise.all(rows.filter((row) => !hidden.has(row.id)).map(conversation))
  }

  return {
    loadActiveConversationIds: activeIds,
    /** One belongs to it, and no list shows it. */
    isHidden: (id: string) => hidden.has(id),

    /** Every message moves its chat's time. Only a row with other changes is worth loading the list again. */
    hasOnlyMoved(row: Record<string, unknown>): boolean {
      // A chat that was never loaded leaves no names. Without the length check `every` would be
      // true for it, and a new chat would pass for one that has only moved. Columns that weren't
      // loaded are not compared.
      const { updated_at: _, ...loaded } = loadedRows.get(String(row.id)) ?? {}
      const names = Object.entries(loaded)
      return names.length > 0 && names.every(([name, value]) => row[name] === value)
    },

    /**
     * All chats, told in parts as they come, the newest first: a slow line may need minutes for thousands. Throws
     * rather than give a list that isn't whole.
     */
    async loadEncryptedConversations(came: (part: Conversation[]) => void): Promise<Conversation[]> {
      const ids = await newestFirst(await activeIds())
      const active = new Set(ids)
      // Chats one no longer belongs to are forgotten, so a later change to such a row doesn't
      // count as a mere move.
      for (const id of loadedRows.keys()) if (!active.has(id)) loadedRows.delete(id)
      const all: Conversation[] = []
      // A part is told only once it is complete. When a later part fails, the promise rejects
      // although `came` has already been given the earlier ones.
      async function load(part: readonly string[]) {
        const loaded = await conversationsOf(part)
        all.push(...loaded)
        came(loaded)
      }
      // Goes alone, so that the newest chats don't share the line with the rest.
      await load(ids.slice(0, PART))
      // 250 chats make three parts, 0 to 99, 100 to 199 and 200 to 249. The first is loaded
      // already, so the lanes get the other two.
      const parts = Array.from({ length: Math.ceil(ids.length / PART) }, (_, n) =>
        ids.slice(n * PART, (n + 1) * PART),
      )
      await inLanes(parts.slice(1), LANES, load)
      // Lanes may finish in any order, so the order is made here, once everything has come.
      return all.toSorted((a, b) => (a.updatedAt < b.updatedAt ? 1 : -1))
    },

    async loadUnreadConversationCounts(): Promise<Map<string, number>> {
      // The list itself gives every chat an `unreadCount` of 0; the real numbers come from here.
      // They may arrive as text, hence `Number`. A chat the service doesn't name is absent from
      // the map.
      const rows = await answer<{ conversation_id: string; unread_count: number | string }[]>(
        client.rpc(functions.unreadCounts),
      )
      return new Map(rows.map((row) => [row.conversation_id, Number(row.unread_count)]))
    },

    async loadEncryptedConversationPreviews(
      ids: readonly string[],
    ): Promise<Map<string, ConversationPreview>> {
      if (!ids.length) return new Map()
      const rows = await answer<PreviewRow[]>(
        client.rpc(functions.previews, { target_conversation_ids: [...new Set(ids)] }),
      )
      const previews = await Promise.all(
        rows.map(async (row): Promise<[string, ConversationPreview][]> => {
          const key = await keyOf(row.conversation_id)
          // Without a key the chat is absent from the result, unlike a message that fails to open,
          // which comes as `UNREADABLE`.
          return key ? [[row.conversation_id, openPreview(row, key)]] : []
        }),
      )
      return new Map(previews.flat())
    },
  }

  function openPreview(row: PreviewRow, key: Uint8Array): ConversationPreview {
    const known = opened.get(row.conversation_id)
    const expiresAt = row.expires_at ?? undefined
    // The same ciphertext is not opened twice. The expiry is taken from the new row, because it
    // can change while the sealed text stays the same.
    if (known?.ciphertext === row.ciphertext) return { ...known.preview, expiresAt }
    const preview: ConversationPreview = {
      plaintext: UNREADABLE,
      kind: row.kind,
      createdAt: row.created_at,
      expiresAt,
    }
    try {
      const place = { conversationId: row.conversation_id, messageId: row.message_id }
      const payload = parsePayload(decryptMessage(envelopeOf(row), key, place))
      preview.plaintext = payloadPreview(payload)
      // The content tells more exactly what an attachment is than the row's kind does. A row of
      // kind "text" keeps its kind.
      if (payload.form === 'attachment' && row.kind !== 'text')
        preview.kind = varietyOf({
          attachment: { ...payload.attachment, id: row.message_id, kind: row.kind },
        })
    } catch {
      return preview // not remembered: a better key may come
    }
    // Takes the place of the chat's earlier preview, so at most one is kept for each chat.
    opened.set(row.conversation_id, { ciphertext: row.ciphertext, preview })
    return preview
  }
}

/**
 * Spread over the profile in `conversation`, which makes a person into a member of that one chat.
 */
function rightsOf(member: MemberRow) {
  return {
    groupRole: member.role,
    canManageAiAgents: member.can_manage_ai_agents,
    canManageAiProject: member.can_manage_ai_project,
  }
}

function aiRoom(row: AiRoomRow): ConversationAiRoom {
  return {
    provider: row.provider,
    teamMode: row.team_mode,
    allowWeb: row.allow_web,
    allowImages: row.allow_images,
  }
}
