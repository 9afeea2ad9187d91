// Starts chats and groups and changes who belongs to them.
import { inBackground } from '../../../lib/work/matter.ts'
import { avatarLetters } from '../../backend/conversationList.ts'
import type { ConversationWrites } from '../../backend/conversations.ts'
import type { Avatars } from '../../profiles/index.ts'
import type { AiPermissions, Conversation, GroupMember, GroupPhoto, GroupRole } from '../../types.ts'
import { sortConversations, type Chats } from '../chats.ts'
import { checkedGroupTitle } from './groupTitle.ts'
import type { ListRefresh } from '../list/refresh.ts'

export type Groups = ReturnType<typeof createGroups>

export function createGroups({
  chats,
  list,
  writes,
  avatars,
  keyOf,
  userId,
}: {
  chats: Chats
  list: ListRefresh
  writes: ConversationWrites
  avatars: Avatars
  keyOf: (conversationId: string) => Promise<Uint8Array | null>
  userId: string
}) {
  // Knows only the loaded contacts: an id without one is left out silently, so the result can be
  // shorter than the ids, and it follows the order of the contacts.
  const found = (ids: readonly string[]) => chats.get().contacts.filter(({ id }) => ids.includes(id))

  /** Stands in the list until the service's own row is loaded. */
  function show(
    row: Pick<Conversation, 'id' | 'type' | 'title' | 'lastMessage' | 'members'> & Partial<Conversation>,
  ) {
    const loaded = chats.conversation(row.id)
    // A row that is already there wins over the provisional one. Only its preview line is filled
    // in, and only while it has no lastMessageKind.
    if (loaded) {
      if (!loaded.lastMessageKind) chats.changeConversation(row.id, { lastMessage: row.lastMessage })
      return
    }
    // The given row is spread last and overrides these defaults. The one added to the count is the
    // user, who isn't among the members: a direct chat with one person counts 2.
    const made: Conversation = {
      avatar: avatarLetters(row.title),
      memberCount: row.members.length + 1,
      unreadCount: 0,
      updatedAt: chats.timeNow(row.id),
      canManageRetention: true,
      ...row,
    }
    chats.setList(sortConversations([made, ...chats.get().conversations]))
    chats.setWindow(row.id, chats.window(row.id))
  }

  // Only an explicit false refuses: a group whose canManageMembers is undefined passes, and the
  // service has the last word.
  function managed(conversationId: string, refusal: string) {
    const row = chats.conversation(conversationId)
    if (row?.type !== 'group' || row.canManageMembers === false) throw new Error(refusal)
    return row
  }

  function changeMembers(conversationId: string, change: (members: GroupMember[]) => GroupMember[]) {
    const row = chats.conversation(conversationId)
    if (!row) return
    const members = change(row.members)
    // The count moves by the difference and isn't taken from the list, which may hold fewer people
    // than the group has: 50 counted, 20 listed and one of them removed gives 50 + 19 - 20 = 49.
    // Removing somebody who isn't listed leaves it at 50 until the refresh.
    const memberCount = Math.max(1, row.memberCount + members.length - row.members.length)
    chats.changeConversation(conversationId, { members, memberCount })
  }

  // Counts the ids and not the contacts found for them: five ids with three known contacts give a
  // memberCount of 6, though only three members are listed.
  const showGroup = (
    row: Pick<Conversation, 'id' | 'title'> & Partial<Conversation>,
    memberIds: readonly string[],
  ) =>
    show({
      type: 'group',
      memberCount: memberIds.length + 1,
      lastMessage: 'Группа создана',
      canManageMembers: true,
      ownerId: userId,
      members: found(memberIds),
      ...row,
    })

  /** Was to be an AI room, and without a line could be neither marked nor taken back: asked for again, it is meant. */
  let unmarked: { wish: string; made: { id: string; missingKeys: number } } | undefined

  return {
    async startDirect(personId: string) {
      const existing = chats
        .get()
        .conversations.find((row) => row.type === 'direct' && row.members.some(({ id }) => id === personId))
      // A chat without a key was never finished: asking for it again finishes it.
      if (existing && (await keyOf(existing.id))) return { id: existing.id, missingKeys: 0 }
      // Also reached when the chat exists but its key is missing. Without a matching contact no
      // provisional row can be shown, and the refresh below has to bring the chat.
      const made = await writes.createEncryptedDirect(personId)
      const [person] = found([personId])
      if (person) {
        show({
          id: made.id,
          type: 'direct',
          title: person.displayName,
          avatarUrl: person.avatarUrl,
          lastMessage: 'Начните защищённую переписку',
          members: [person],
        })
      }
      const refreshed = list.refreshAfterChange()
      if (chats.conversation(made.id)) inBackground(refreshed)
      else await refreshed // a screen closes again when its chat isn't in the list
      return made
    },

    async createGroup(name: string, memberIds: readonly string[], photo?: GroupPhoto) {
      // Checked before the service is asked, so a bad title leaves no group behind.
      const title = checkedGroupTitle(name)
      const made = await writes.createEncryptedGroup(title, memberIds)
      // Three outcomes: undefined when no photo was given, null when the upload failed, otherwise
      // the upload. Only null is reported as avatarUploadFailed; the group itself stays either
      // way.
      const upload = photo && (await avatars.uploadGroupAvatar(made.id, photo).catch(() => null))
      // An upload without a url shows the local photo for now; a failed one shows no picture.
      const avatarUrl = upload?.url ?? (upload ? photo?.uri : undefined)
      showGroup({ id: made.id, title, avatarPath: upload?.path, avatarUrl }, memberIds)
      await list.refreshAfterChange()
      return { ...made, avatarUploadFailed: upload === null }
    },

    /**
     * Without its mark the room would be an ordinary group that nobody asked for: it is marked before anything else
     * is done, and goes again when that fails.
     */
    async createAiRoom(name: string, memberIds: readonly string[]) {
      const title = checkedGroupTitle(name)
      // The ids are sorted, so the same people picked in another order make the same wish: b, a
      // and a, b both give ["Title",["a","b"]].
      const wish = JSON.stringify([title, memberIds.toSorted()])
      const again = unmarked?.wish === wish ? unmarked.made : undefined
      // Cleared before the first await, so that two calls at once can't both take up the same
      // room.
      unmarked = undefined
      const made = again ?? (await writes.createEncryptedGroup(title, memberIds))
      const { id, missingKeys } = made
      try {
        const aiRoom = await writes.markConversationAsAiRoom(id)
        showGroup({ id, title }, memberIds)
        // Set apart from showGroup, because show() leaves a row that is already loaded almost
        // untouched, and the room would then lack its mark and rights.
        chats.changeConversation(id, { aiRoom, canManageAiAgents: true, canManageAiProject: true })
      } catch (error) {
        // The room is remembered only when deleting it failed as well, and only if this call made
        // it. One taken up again and failing again is forgotten, so the next attempt creates a new
        // one.
        await writes.deleteEncryptedConversation(id).catch(() => {
          if (!again) unmarked = { wish, made }
        })
        inBackground(list.refreshAfterChange())
        throw error
      }
      await list.refreshAfterChange()
      return { id, missingKeys }
    },

    async addGroupMember(conversationId: string, personId: string) {
      const row = managed(conversationId, 'Нет прав для приглашения участников')
      if (row.members.some(({ id }) => id === personId)) {
        throw new Error('Этот пользователь уже состоит в группе')
      }
      const result = await writes.addEncryptedGroupMember(conversationId, personId)
      // Somebody who isn't among the contacts gives an empty list here: members and count then
      // stay as they are until the refresh.
      const added = found([personId]).map((person) => ({ ...person, groupRole: 'member' as const }))
      // Looks at the members as they are now, not as they were before the write: a refresh may
      // have brought the person meanwhile, who would otherwise be listed and counted twice.
      changeMembers(conversationId, (members) => [
        ...members,
        ...added.filter(({ id }) => !members.some((member) => member.id === id)),
      ])
      inBackground(list.refreshAfterChange())
      return result
    },

    async removeGroupMember(conversationId: string, personId: string) {
      // The owner is refused before the service is asked, even when the owner is the one asking.
      const { ownerId } = managed(conversationId, 'Нет прав для удаления участников')
      if (personId === ownerId) throw new Error('Владельца группы нельзя удалить')
      await writes.removeEncryptedGroupMember(conversationId, personId)
      changeMembers(conversationId, (members) => members.filter(({ id }) => id !== personId))
      inBackground(list.refreshAfterChange())
    },

    async setGroupMemberRole(conversationId: string, personId: string, role: Exclude<GroupRole, 'owner'>) {
      const row = chats.conversation(conversationId)
      // Stricter than managed(): the right to manage members isn't enough here, only the owner may
      // go on.
      if (row?.type !== 'group' || row.ownerId !== userId) {
        throw new Error('Только владелец группы может менять администраторов')
      }
      if (personId === row.ownerId) throw new Error('Роль владельца изменить нельзя')
      await writes.setEncryptedGroupMemberRole(conversationId, personId, role)
      // A change of role, in either direction, also takes both AI rights away on screen; they have
      // to be granted anew.
      const rights = { groupRole: role, canManageAiAgents: false, canManageAiProject: false }
      changeMembers(conversationId, (members) =>
        members.map((member) => (member.id === personId ? { ...member, ...rights } : member)),
      )
      inBackground(list.refreshAfterChange())
    },

    async setGroupMemberAiPermissions(conversationId: string, personId: string, rights: AiPermissions) {
      const row = chats.conversation(conversationId)
      if (!row?.aiRoom || row.ownerId !== userId) {
        throw new Error('Только владелец AI-комнаты может выдавать эти права')
      }
      if (personId === row.ownerId) throw new Error('Права владельца изменить нельзя')
      await writes.setEncryptedGroupMemberAiPermissions(conversationId, personId, rights)
      // Only the given rights are laid over the member; the list keeps its length, so the count
      // doesn't move.
      changeMembers(conversationId, (members) =>
        members.map((member) => (member.id === personId ? { ...member, ...rights } : member)),
      )
      inBackground(list.refreshAfterChange())
    },
  }
}
