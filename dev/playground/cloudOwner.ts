// What owners of made-up bots and channels see: one bot, and people in the channel.
import type {
  BotMasterState,
  ChannelInvite,
  ChannelMember,
  CloudBot,
} from '../../supabase/functions/_cloud/contract.ts'
import { ME } from './people.ts'
import type { MadeUpMethods } from './cloud.ts'

/**
 * Keeps a bot-making dialogue, bots, invites, join requests and members in variables that belong
 * to one call of `madeUpOwner`, so a second call starts from the same samples again. Methods that
 * change a list put a new array in its place, and the listing methods return whichever array is
 * current. The dialogue works the other way: one object is edited in place and handed out again by
 * `master.get`. `steps` names the step that follows each step that takes text.
 */
const steps = { name: 'username', username: 'confirm' } as const

export function madeUpOwner(): Partial<MadeUpMethods> {
  const dialogue: BotMasterState = { step: 'menu', version: 1, draft: { name: '', username: '' } }
  let bots: CloudBot[] = [
    {
      id: 'b07',
      name: 'Кофе на Речной',
      username: 'rechnaya_coffee_bot',
      description: 'Закажите кофе по дороге и заберите без очереди.',
      commands: [
        { command: 'menu', description: 'Что сегодня варим' },
        { command: 'repeat', description: 'Повторить прошлый заказ' },
      ],
      webhook_url: 'https://coffee.example/talvek',
      status: 'active',
      delivery_mode: 'webhook',
      last_delivery_at: new Date().toISOString(),
      last_error: { category: 'timeout', status: 504 },
    },
  ]
  let invites: ChannelInvite[] = []
  let requests = [{ id: 'r1', user_id: '5b0ff2fa-9a0e-4c55-8d3b-7a1f4e0c9d21' }]
  let members: ChannelMember[] = [
    { actor_id: ME, actor_kind: 'user', name: 'Анна Белова', role: 'owner' },
    { actor_id: 'timur', actor_kind: 'user', name: 'Тимур Асанов', role: 'admin' },
    { actor_id: 'sonya', actor_kind: 'user', name: 'Соня Крылова', role: 'subscriber' },
  ]
  // Gives `tb_` and 32 hex digits, the UUID without its four hyphens. The token is kept nowhere,
  // so a rotation leaves `bots` as it was.
  const token = () => `tb_${crypto.randomUUID().replaceAll('-', '')}`
  // Swaps in a merged copy of one bot and leaves the other objects as they are. The `!` relies on
  // the id being in the list; an unknown one changes nothing and yields an undefined `bot`.
  function change(id: string, rest: Partial<CloudBot>) {
    bots = bots.map((bot) => (bot.id === id ? { ...bot, ...rest } : bot))
    return { bot: bots.find((bot) => bot.id === id)! }
  }

  return {
    'master.get': () => dialogue,
    'bots.list': () => bots,
    'master.action'(action) {
      dialogue.version += 1
      // `draft` is still the dialogue's own object, so writing to it changes the dialogue, while
      // `step` stays what it was before this action.
      const { step, draft } = dialogue
      if ('text' in action) {
        // Text in the menu, the bot list or at confirmation is dropped, though the version has
        // already gone up.
        if (step !== 'name' && step !== 'username') return {}
        draft[step] = action.text
        // From `name`, the text fills `draft.name` and the step becomes `username`; the next text
        // fills `draft.username` and leads to `confirm`.
        dialogue.step = steps[step]
        return {}
      }
      if (action.command !== 'confirm') {
        // The cast only satisfies the compiler: a command that isn't in the table gives undefined,
        // and so `menu`.
        dialogue.step =
          ({ '/newbot': 'name', '/mybots': 'bots' } as const)[action.command as '/newbot'] ?? 'menu'
        return {}
      }
      dialogue.step = 'menu'
      // The draft is copied by the spread, so the next dialogue can overwrite it without renaming
      // this bot.
      const bot: CloudBot = {
        ...draft,
        id: crypto.randomUUID(),
        description: '',
        commands: [],
        status: 'active',
        delivery_mode: 'polling',
      }
      bots = [...bots, bot]
      return { bot, token: token() }
    },
    'bots.update': ({ bot_id, ...rest }) => change(bot_id, rest),
    'bots.pause': ({ bot_id, paused }) => change(bot_id, { status: paused ? 'paused' : 'active' }),
    'bots.rotateToken': () => ({ token: token() }),
    'bots.delete'({ bot_id }) {
      bots = bots.filter(({ id }) => id !== bot_id)
      return {}
    },

    'channels.members': () => members,
    'channels.invites': () => invites,
    getChatJoinRequests: () => requests,
    createChatInviteLink({ creates_join_request: approval_required }) {
      // The id and the token are two separate UUIDs; revoking looks for the id.
      invites = [...invites, { id: crypto.randomUUID(), token: crypto.randomUUID(), approval_required }]
      return {}
    },
    revokeChatInviteLink({ invite_id }) {
      invites = invites.filter(({ id }) => id !== invite_id)
      return {}
    },
    declineChatJoinRequest() {
      requests = []
      return {}
    },
    banChatMember({ user_id }) {
      members = members.filter(({ actor_id }) => actor_id !== user_id)
      return {}
    },
    'channels.candidates': () => [
      { id: 'sonya', kind: 'user', name: 'Соня Крылова', username: 'sonya_k' },
      { id: 'b07', kind: 'bot', name: 'Кофе на Речной', username: 'rechnaya_coffee_bot' },
    ],
    'channels.setAdministrator': () => ({}),
  }
}
