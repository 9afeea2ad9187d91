// What pages and bots' programs say to the service of bots and channels, and what they hear. Ids are UUIDs, times are
// texts that go back as they came. What is absent is left out, never null.

export type CloudMessageEntity = {
  type: 'bold' | 'italic' | 'underline' | 'strikethrough' | 'code' | 'pre' | 'link'
  /** In UTF-16 units of the text. */
  offset: number
  length: number
  url?: string
}
export type CloudMediaType = 'photo' | 'video' | 'audio' | 'voice' | 'document'
export type CloudMedia = { file_id: string; type: CloudMediaType }
export type CloudButton = { text: string; url?: string; callback_data?: string }
export type CloudReplyMarkup = {
  keyboard?: { text: string }[][]
  remove_keyboard?: boolean
  inline_keyboard?: CloudButton[][]
}

export type CloudMessage = {
  id: string
  /** An account's id only on one's own messages: who speaks stays private. */
  sender_id: string
  /** Empty when there is none; the caption of media. */
  text: string
  entities: CloudMessageEntity[]
  media: CloudMedia[]
  reply_markup?: CloudReplyMarkup
  reply_to_message_id?: string
  pinned: boolean
  created_at: string
  edited_at?: string
}

export type ChannelPermission = 'publish' | 'edit' | 'delete' | 'members' | 'admins'
export type ActorKind = 'user' | 'bot'

export type CloudChat = {
  kind: 'bot' | 'channel'
  name: string
  username?: string
  description?: string
  status: 'active' | 'deleted'
  /** Of a chat with a bot. */
  blocked?: boolean
  bot_status?: 'active' | 'paused' | 'deleted'
  /** Of a channel. */
  is_owner?: boolean
  is_public?: boolean
  /** The owner holds all of them. */
  permissions?: ChannelPermission[]
  member_count?: number
  subscribed?: boolean
  /** "typing", or what else the bot is busy with. */
  activity?: string
  avatar_file_id?: string
}

export type CloudInboxChat = {
  id: string
  kind: 'service' | 'bot' | 'channel'
  name: string
  username?: string
  unread: number
  preview: string
  updated_at: string
}
export type CloudDirectoryEntry = {
  id: string
  kind: 'service' | 'bot' | 'channel'
  name: string
  username: string
  official: boolean
}
export type CloudDestination = { id: string; name: string; description: string }
export type CloudFile = { file_id: string; mime_type: string; name: string; download_url: string }

export type CloudCommand = { command: string; description: string }
export type CloudBot = {
  id: string
  name: string
  username: string
  description: string
  commands: CloudCommand[]
  webhook_url?: string
  avatar_file_id?: string
  status: 'active' | 'paused'
  delivery_mode: 'webhook' | 'polling'
  last_delivery_at?: string
  last_error?: { category: string; status: number }
}
export type BotMasterCommand = '/start' | '/newbot' | '/mybots' | '/cancel' | '/help'
export type BotMasterState = {
  step: 'menu' | 'bots' | 'name' | 'username' | 'confirm'
  version: number
  draft: { name: string; username: string }
}
/** `token` is shown once; a repeated request hears only that it was issued. */
export type BotResult = { bot?: CloudBot; token?: string; token_issued?: true }

export type ChannelInvite = { id: string; token: string; approval_required: boolean; revoked_at?: string }
export type ChannelJoinRequest = { id: string; user_id: string }
export type ChannelMember = {
  actor_id: string
  actor_kind: ActorKind
  name?: string
  role: 'owner' | 'admin' | 'subscriber'
}
export type ChannelCandidate = { id: string; kind: ActorKind; name: string; username: string }

type Nothing = object
type Method<Params, Result = Nothing> = { params: Params; result: Result }
type InChat<Params = Nothing> = { chat_id: string } & Params
type ToMessage<Params = Nothing> = InChat<{ message_id: string } & Params>
type OfBot<Params = Nothing> = { bot_id: string } & Params

export type NewMessage = InChat<{
  text: string
  entities: CloudMessageEntity[]
  reply_to_message_id?: string
}>
export type NewAlbum = InChat<{
  media: CloudMedia[]
  caption: string
  entities: CloudMessageEntity[]
  reply_to_message_id?: string
}>

/** What a signed-in person can ask for. */
export type CloudMethods = {
  capabilities: Method<Nothing, { enabled: boolean }>
  inbox: Method<Nothing, CloudInboxChat[]>
  search: Method<{ query: string }, CloudDirectoryEntry[]>
  /** A bot's own id, a channel's chat id. */
  resolve: Method<{ kind: 'bot' | 'channel'; username: string }, CloudDestination>
  start: Method<{ bot_id: string }, { id: string }>

  getChat: Method<InChat, CloudChat>
  /** At most 50, the newest before `before`, oldest first. */
  history: Method<InChat<{ before?: string }>, CloudMessage[]>
  read: Method<InChat>
  subscribe: Method<InChat>
  leaveChat: Method<InChat>
  mute: Method<InChat<{ muted: boolean }>>
  block: Method<InChat<{ blocked: boolean }>>

  sendMessage: Method<NewMessage>
  sendMediaGroup: Method<NewAlbum>
  editMessageText: Method<ToMessage<{ text: string; entities: CloudMessageEntity[] }>>
  editMessageCaption: Method<ToMessage<{ caption: string; entities: CloudMessageEntity[] }>>
  deleteMessage: Method<ToMessage>
  pinChatMessage: Method<ToMessage>
  unpinChatMessage: Method<ToMessage>
  callback: Method<ToMessage<{ data: string }>, { callback_query_id: string }>
  'callback.result': Method<InChat<{ callback_query_id: string }>, { text?: string; show_alert: boolean }>
  getFile: Method<{ file_id: string }, CloudFile>

  'master.get': Method<Nothing, BotMasterState>
  'master.action': Method<
    | { command: BotMasterCommand }
    | { command: 'confirm'; version: number }
    | { text: string; version: number },
    BotResult
  >
  'bots.list': Method<Nothing, CloudBot[]>
  'bots.update': Method<
    OfBot<{ avatar_file_id: string } | { name: string; description: string; commands: CloudCommand[] }>,
    BotResult
  >
  setWebhook: Method<OfBot<{ url: string; secret_token: string }>, BotResult>
  deleteWebhook: Method<OfBot, BotResult>
  'bots.pause': Method<OfBot<{ paused: boolean }>, BotResult>
  'bots.rotateToken': Method<OfBot, BotResult>
  'bots.delete': Method<OfBot<{ confirmation: string }>, BotResult>

  'channels.create': Method<
    {
      name: string
      description: string
      is_public: boolean
      creates_join_request: boolean
      username?: string
    },
    { id: string }
  >
  'channels.update': Method<
    InChat<
      | { avatar_file_id: string }
      | { name: string; description: string; is_public: boolean; username?: string }
    >
  >
  'channels.members': Method<InChat, ChannelMember[]>
  'channels.invites': Method<InChat, ChannelInvite[]>
  'channels.candidates': Method<InChat<{ query: string }>, ChannelCandidate[]>
  /** Replaces what the actor may do; an empty list takes every right away. */
  'channels.setAdministrator': Method<
    InChat<{ actor_id: string; actor_kind: ActorKind; permissions: ChannelPermission[] }>
  >
  getChatJoinRequests: Method<InChat, ChannelJoinRequest[]>
  approveChatJoinRequest: Method<InChat<{ request_id: string }>>
  declineChatJoinRequest: Method<InChat<{ request_id: string }>>
  createChatInviteLink: Method<InChat<{ creates_join_request: boolean }>>
  revokeChatInviteLink: Method<InChat<{ invite_id: string }>>
  banChatMember: Method<InChat<{ user_id: string; actor_kind: ActorKind }>>
  unbanChatMember: Method<InChat<{ user_id: string; actor_kind: ActorKind }>>
  joinInvite: Method<{ token: string }, { chat_id?: string; status: 'joined' | 'pending' }>
}
export type CloudMethod = keyof CloudMethods
export type CloudParams<M extends CloudMethod> = CloudMethods[M]['params']
export type CloudResult<M extends CloudMethod> = CloudMethods[M]['result']

/** What a bot's program hears, in this order and at least once. */
export type BotUpdate = { id: number; chat_id: string; from: { name: string } } & (
  | { type: 'message' | 'edited'; message: CloudMessage }
  | { type: 'callback'; callback_query_id: string; message_id: string; data: string }
  | { type: 'blocked'; blocked: boolean }
  | { type: 'started' }
)
type WithMarkup<M extends CloudMethod> = Method<
  CloudParams<M> & { reply_markup?: CloudReplyMarkup },
  { message_id: string }
>

/** What a bot's program can ask for. `entities` may be left out. */
export type BotMethods = {
  me: Method<Nothing, Pick<CloudBot, 'id' | 'name' | 'username' | 'description' | 'commands'>>
  /** Confirms every update up to `after`, then waits at most `wait` seconds for the next. */
  updates: Method<{ after?: number; limit?: number; wait?: number }, BotUpdate[]>
  sendMessage: WithMarkup<'sendMessage'>
  sendMediaGroup: WithMarkup<'sendMediaGroup'>
  editMessageText: WithMarkup<'editMessageText'>
  editMessageCaption: WithMarkup<'editMessageCaption'>
  deleteMessage: CloudMethods['deleteMessage']
  'callback.answer': Method<{ callback_query_id: string; text: string; show_alert?: boolean }>
  /** Shown for ten seconds: "typing", or any other word. */
  activity: Method<InChat<{ kind: string }>>
  getFile: CloudMethods['getFile']
}

export type CloudFailure = { code: string; message: string }
export type CloudResponse = { ok: true; result: unknown } | { ok: false; error: CloudFailure }
