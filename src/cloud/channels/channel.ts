// One channel as its owner and administrators see it: what it is called, who reads it and who may do what.
import { createStore } from 'zustand/vanilla'
import type {
  ChannelCandidate,
  ChannelInvite,
  ChannelJoinRequest,
  ChannelMember,
  ChannelPermission,
  CloudChat,
  CloudMethod,
  CloudParams,
} from '../../../supabase/functions/_cloud/contract.ts'
import { createActions, createReading } from '../client/actions.ts'
import type { CloudCall } from '../client/client.ts'
import { keepTyped } from '../client/keepTyped.ts'

export type ChannelFields = { name: string; description: string; username: string; isPublic: boolean }
/**
 * `chat` is what the service last said and `fields` what is on the screen. The difference between
 * them is what was typed and not saved.
 */
type State = {
  chat: CloudChat | null
  fields: ChannelFields
  invites: readonly ChannelInvite[]
  requests: readonly ChannelJoinRequest[]
  members: readonly ChannelMember[]
  error: string
  notice: string
  busy: boolean
}

/**
 * Without a chat the fields are empty and closed, which is also what the first load compares with.
 */
const fieldsOf = (chat: CloudChat | null): ChannelFields => ({
  name: chat?.name ?? '',
  description: chat?.description ?? '',
  username: chat?.username ?? '',
  isPublic: chat?.is_public ?? false,
})

export type Channel = ReturnType<typeof createChannel>

export function createChannel({
  chatId: chat_id,
  call,
  refreshInbox,
}: {
  chatId: string
  call: CloudCall
  refreshInbox: () => Promise<void>
}) {
  const store = createStore<State>(() => ({
    chat: null,
    fields: fieldsOf(null),
    invites: [],
    requests: [],
    members: [],
    error: '',
    notice: '',
    busy: false,
  }))
  // The reading and the actions share one store, so both report there.
  const reload = createReading(store, load)
  const act = createActions({
    call,
    store,
    refreshInbox,
    failed: () => store.setState({ notice: '' }), // that of an earlier action would contradict the error
  })

  async function load() {
    const chat = await call('getChat', { chat_id })
    // A field that still equals the old chat takes the new value, one that differs is kept. Old
    // chat and fields come from the same state, so words typed while the request was running count
    // as well.
    store.setState((before) => ({
      chat,
      fields: keepTyped(before.fields, fieldsOf(before.chat), fieldsOf(chat)),
    }))
    // The lists are for those who look after members. Others stop here, and their lists stay as
    // they were.
    if (!chat.permissions?.includes('members')) return
    // If one of the three fails, none of the lists is replaced, but the chat above is already
    // stored.
    const [requests, members, invites] = await Promise.all([
      call('getChatJoinRequests', { chat_id }),
      call('channels.members', { chat_id }),
      call('channels.invites', { chat_id }),
    ])
    store.setState({ requests, members, invites: invites.filter(({ revoked_at }) => !revoked_at) })
  }

  const change = <M extends CloudMethod>(method: M, params: CloudParams<M>, saved = () => {}) =>
    act(method, params, async () => {
      // Set before the reload, so an action that succeeded still says so when the reading after it
      // fails.
      store.setState({ notice: 'Изменения сохранены' })
      // Must come before the reload, which compares the fields with the chat that this changes.
      saved()
      await reload.fresh()
    })

  return {
    store,
    reload: reload.fresh,
    type: (typed: Partial<ChannelFields>) =>
      store.setState(({ fields }) => ({ fields: { ...fields, ...typed } })),

    // Tells of nothing saved, so typed words outlive the reload.
    saveAvatar: (avatar_file_id: string) => change('channels.update', { chat_id, avatar_file_id }),
    saveSettings() {
      const { fields, chat } = store.getState()
      const { name, description, isPublic, username } = fields
      // A closed channel sends no username, even if one is still in the draft. The names are those
      // of the chat, so the same object can be laid over it below.
      const settings = { name, description, is_public: isPublic, ...(isPublic && { username }) }
      // Say " Ладога  сегодня" was typed: it is now in both `chat` and `fields`, so the reload may
      // put "Ладога сегодня" in its place. Words typed after the press differ from `settings` and
      // stay.
      return change('channels.update', { chat_id, ...settings }, () =>
        // from here on these fields say what the service says
        store.setState({ chat: chat && { ...chat, ...settings } }),
      )
    },

    invite: (creates_join_request: boolean) =>
      change('createChatInviteLink', { chat_id, creates_join_request }),
    revoke: (invite_id: string) => change('revokeChatInviteLink', { chat_id, invite_id }),
    approve: (request_id: string) => change('approveChatJoinRequest', { chat_id, request_id }),
    decline: (request_id: string) => change('declineChatJoinRequest', { chat_id, request_id }),
    // The kind goes with the id, as members can be users or bots.
    ban: ({ actor_id, actor_kind }: ChannelMember) =>
      change('banChatMember', { chat_id, user_id: actor_id, actor_kind }),

    // Goes to the service directly, not through `change`: a search sets no notice and reads
    // nothing again, and its failure is left to the caller.
    findCandidates: (query: string) => call('channels.candidates', { chat_id, query }),
    // The list is sent whole, and an empty one withdraws the rights.
    permit: ({ id, kind }: ChannelCandidate, permissions: readonly ChannelPermission[]) =>
      change('channels.setAdministrator', {
        chat_id,
        actor_id: id,
        actor_kind: kind,
        permissions: [...permissions],
      }),
    unban: ({ id, kind }: ChannelCandidate) =>
      change('unbanChatMember', { chat_id, user_id: id, actor_kind: kind }),
  }
}
