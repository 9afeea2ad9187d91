// The official bot master: a short dialogue that makes a bot, and all that owners can do with theirs.
import { createStore } from 'zustand/vanilla'
import type {
  BotMasterCommand,
  BotMasterState,
  BotResult,
  CloudBot,
  CloudParams,
} from '../../../supabase/functions/_cloud/contract.ts'
import { createActions, createReading } from '../client/actions.ts'
import type { CloudCall } from '../client/client.ts'
import { CloudError } from '../client/errors.ts'
import { keepTyped } from '../client/keepTyped.ts'
import type { VisibleState } from '../client/whileVisible.ts'
import { commandsText, parseCommands } from './commands.ts'

/** What an owner types about the chosen bot. */
export type BotFields = Record<
  'name' | 'description' | 'commands' | 'url' | 'secret' | 'confirmation',
  string
>
type State = {
  /** Nothing as long as nobody knows where the dialogue stands. */
  dialogue: BotMasterState | null
  /**
   * As last read. `change` also compares the fields with this to find out what was typed.
   */
  bots: readonly CloudBot[]
  chosenId: string | null
  fields: BotFields
  answer: string
  /** Shown once, and held nowhere else. */
  token: string | null
  error: string
  notice: string
  busy: boolean
}
type Change =
  'master.action' | 'setWebhook' | 'deleteWebhook' | `bots.${'update' | 'pause' | 'rotateToken' | 'delete'}`

const commands: readonly BotMasterCommand[] = ['/start', '/newbot', '/mybots', '/cancel', '/help']
/**
 * Said when a token was issued but can't be shown: either the answer mentions it without giving
 * it, or nobody was looking when it came.
 */
const TOKEN_MISSED = 'Операция уже выполнена. Если токен не сохранился, выпустите новый явно.'

/**
 * The fields as the service has them. Secret and confirmation start empty for an existing bot too,
 * so choosing a bot clears both.
 */
const fieldsOf = (bot?: CloudBot): BotFields => ({
  name: bot?.name ?? '',
  description: bot?.description ?? '',
  commands: commandsText(bot?.commands ?? []),
  url: bot?.webhook_url ?? '',
  secret: '',
  confirmation: '',
})

export type BotMaster = ReturnType<typeof createBotMaster>

export function createBotMaster({
  call,
  appState,
  refreshInbox,
}: {
  call: CloudCall
  appState: VisibleState
  refreshInbox: () => Promise<void>
}) {
  const store = createStore<State>(() => ({
    dialogue: null,
    bots: [],
    chosenId: null,
    fields: fieldsOf(),
    answer: '',
    token: null,
    error: '',
    notice: '',
    busy: false,
  }))
  const reload = createReading(store, load)
  const act = createActions({
    call,
    store,
    refreshInbox,
    failed(error) {
      store.setState({ notice: '' })
      // The dialogue went on elsewhere, and every answer to its old question would be refused.
      if (error instanceof CloudError && error.code === 'STALE') void reload.fresh()
    },
  })
  // True from `open` until the function it gives back is called. A token that arrives outside that
  // time isn't stored.
  let isInFront = false

  const hideToken = () => store.setState({ token: null })
  const known = (id: string | null) => store.getState().bots.find((bot) => bot.id === id)

  // Leaves `fields` alone, so a reload can't wipe out what is being typed.
  async function load() {
    try {
      // Stored together or not at all: if one call fails, the old list of bots stays and the
      // dialogue becomes null.
      const [dialogue, bots] = await Promise.all([call('master.get', {}), call('bots.list', {})])
      store.setState({ dialogue, bots })
    } catch (error) {
      store.setState({ dialogue: null }) // nobody knows which question is next
      throw error
    }
  }

  // Fills the fields anew, which drops whatever was typed before. With undefined no bot is chosen
  // and the fields are empty.
  function choose(bot: CloudBot | undefined) {
    store.setState({ chosenId: bot?.id ?? null, fields: fieldsOf(bot) })
  }

  /** `saved`: what was typed and is now the service's. */
  function change<M extends Change>(method: M, params: CloudParams<M>, saved: Partial<BotFields> = {}) {
    return act(method, params, async (result) => {
      const { bot, token, token_issued } = result as BotResult
      const { chosenId, fields } = store.getState()
      // A bot other than the chosen one, such as one just made, becomes the chosen one.
      if (bot && bot.id !== chosenId) choose(bot)
      else if (bot) {
        const before = { ...fieldsOf(known(bot.id)), ...saved }
        store.setState({ fields: keepTyped(fields, before, fieldsOf(bot)) })
      }
      // Asked when the answer arrives, not when it was requested, since the owner may have left in
      // the meantime.
      if (token && isInFront && appState.isVisible()) store.setState({ token })
      else if (token || token_issued) store.setState({ error: TOKEN_MISSED })
      // the dialogue answers by its next question
      store.setState({ answer: '', notice: method === 'master.action' ? '' : 'Изменения сохранены' })
      await reload.fresh()
    })
  }

  // No version goes along, unlike with an answer or a confirmation, which belong to one particular
  // question.
  const say = (command: BotMasterCommand) => change('master.action', { command })

  // A bot must have been chosen before: the assertion on `chosenId` satisfies the type checker and
  // checks nothing at run time.
  function ofChosen() {
    const { chosenId, fields } = store.getState()
    return { bot_id: chosenId!, fields }
  }

  return {
    store,
    choose,
    hideToken,
    reload: reload.fresh,

    /** From now on it is on the screen. Gives its end. */
    open() {
      isInFront = true
      void reload.join()
      // Whatever the event was, visibility is asked anew, and a hidden page loses its token at
      // once.
      const forget = appState.observe(() => appState.isVisible() || hideToken())
      return () => {
        isInFront = false
        forget()
        hideToken()
      }
    },

    type: (typed: Partial<BotFields>) =>
      store.setState(({ fields }) => ({ fields: { ...fields, ...typed } })),
    typeAnswer: (answer: string) => store.setState({ answer }),
    // Needs a loaded dialogue. The version tells the service which question is meant; if it
    // refuses with STALE, `failed` reads the dialogue again.
    answer() {
      const { answer: text, dialogue } = store.getState()
      return change('master.action', { text, version: dialogue!.version })
    },
    confirm: () =>
      change('master.action', { command: 'confirm', version: store.getState().dialogue!.version }),
    begin(command: '/newbot' | '/mybots') {
      // Comes before the request, so even when that fails no bot is chosen and the typed fields
      // are gone.
      choose(undefined)
      return say(command)
    },
    cancel: () => say('/cancel'),
    /** False when there is no such command. */
    command(text: string): boolean {
      // Compared as a whole after trimming: " /help " is found, "help" is not. True means that the
      // command was sent, not that it succeeded.
      const command = commands.find((one) => one === text.trim())
      if (command) void say(command)
      else store.setState({ error: 'Доступны /start, /newbot, /mybots, /cancel и /help' })
      return !!command
    },

    saveAvatar: (avatar_file_id: string) =>
      change('bots.update', { bot_id: ofChosen().bot_id, avatar_file_id }),
    saveDetails() {
      const { bot_id, fields } = ofChosen()
      const { name, description, commands: text } = fields
      const params = { bot_id, name, description, commands: parseCommands(text) }
      // The raw text counts as saved, not the parsed list. So "/menu – Кофе" equals `before` and
      // gives way to "menu — Кофе" when the service returns that command.
      return change('bots.update', params, { name, description, commands: text })
    },
    connect() {
      const { bot_id, fields } = ofChosen()
      const { url, secret } = fields
      // Counting the secret as saved empties its field afterwards, because `fieldsOf` gives an
      // empty one.
      return change('setWebhook', { bot_id, url, secret_token: secret }, { url, secret })
    },
    disconnect: () => change('deleteWebhook', { bot_id: ofChosen().bot_id }),
    pause: (paused: boolean) => change('bots.pause', { bot_id: ofChosen().bot_id, paused }),
    renewToken: () => change('bots.rotateToken', { bot_id: ofChosen().bot_id }),
    async remove() {
      const { bot_id, fields } = ofChosen()
      // The typed confirmation goes along as it is; no check is made here.
      const isGone = await change('bots.delete', { bot_id, confirmation: fields.confirmation })
      if (isGone) hideToken() // it opens nothing any more
    },
  }
}
