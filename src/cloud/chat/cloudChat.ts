// The chat with one bot or channel: nothing of it is kept here, all of it is asked for again every few seconds.
import { createStore } from 'zustand/vanilla'
import type {
  CloudChat,
  CloudMessage,
  CloudMethod,
  CloudParams,
} from '../../../supabase/functions/_cloud/contract.ts'
import { createRun } from '../../lib/work/runs.ts'
import { createActions } from '../client/actions.ts'
import type { CloudClient } from '../client/client.ts'
import { CloudError, messageOf } from '../client/errors.ts'
import { keepOld, keepSame } from '../client/keepSame.ts'
import { type VisibleState, whileVisible } from '../client/whileVisible.ts'
import { createAttaching } from './attaching.ts'
import { createCloudDraft } from './draft.ts'
import { createSending } from './sending.ts'

const PASS_MS = 3_000
/** As the service sends them: a page with fewer is the last one. */
const PAGE = 50
const ANSWER_LOOKS = 5
const ANSWER_MS = 800
/** An error stays for as long as it takes to read it, whatever succeeds meanwhile. */
const READING_MS = 8_000

/** Whoever hears one of these sees nothing of the chat any more. */
const CLOSED = ['NOT_FOUND', 'FORBIDDEN', 'PLATFORM_DISABLED', 'SESSION_CHANGED', 'UNAUTHORIZED']

type State = {
  chat: CloudChat | null
  /** Oldest first. */
  messages: readonly CloudMessage[]
  hasOlder: boolean
  error: string
  notice: string
  /** A change or an upload is under way: there is one at a time. */
  busy: boolean
}

export type CloudChatView = ReturnType<typeof createCloudChat>

export function createCloudChat({
  chatId: chat_id,
  client: { call, upload, download },
  appState,
  refreshInbox,
  chooseFiles,
  saveFile,
  showAlert,
}: {
  chatId: string
  client: Pick<CloudClient, 'call' | 'upload' | 'download'>
  appState: VisibleState
  refreshInbox: () => Promise<void>
  chooseFiles: () => Promise<readonly File[]>
  saveFile: (bytes: Blob, name: string) => void
  showAlert: (title: string, text: string) => void
}) {
  const store = createStore<State>(() => ({
    chat: null,
    messages: [],
    hasOlder: true,
    error: '',
    notice: '',
    busy: false,
  }))
  const draft = createCloudDraft()
  const reload = createRun(load)
  const act = createActions({ call, store, refreshInbox, failed: () => (readable = Date.now() + READING_MS) })
  /** Shown together with what came of it. */
  const change = <M extends CloudMethod>(method: M, params: CloudParams<M>) =>
    act(method, params, reload.fresh)
  let pages = 1
  let isAtNewest = true
  let isOpen = false
  let seen: string | undefined
  let readable = 0

  function tell(error: string) {
    readable = Date.now() + READING_MS
    store.setState({ error })
  }

  async function load() {
    try {
      const [chat, newest] = await Promise.all([call('getChat', { chat_id }), call('history', { chat_id })])
      let messages = newest
      let hasOlder = newest.length === PAGE
      for (let page = 1; page < pages && hasOlder; page += 1) {
        const older = await call('history', { chat_id, before: messages[0].created_at })
        hasOlder = older.length === PAGE
        messages = [...older, ...messages]
      }
      store.setState((before) => ({
        chat: keepOld(before.chat, chat),
        messages: keepSame(before.messages, [...(hasOlder ? pushedOut(messages) : []), ...messages]),
        hasOlder,
        error: Date.now() < readable ? before.error : '',
      }))
      void markRead(messages.at(-1)?.id ?? '')
    } catch (error) {
      if (error instanceof CloudError && CLOSED.includes(error.code) && store.getState().chat) {
        store.setState({ chat: null, messages: [] })
        void refreshInbox()
      }
      readable = 0 // gone with the next pass that succeeds
      store.setState({ error: messageOf(error, 'Не удалось обновить чат') })
    }
  }

  /** Whatever new comes in below, the oldest messages don't vanish from under somebody who reads them. */
  function pushedOut([oldest]: readonly CloudMessage[]) {
    const { messages } = store.getState()
    const end = messages.findIndex(({ id }) => id === oldest.id)
    return isAtNewest || end < 0 ? [] : messages.slice(0, end)
  }

  async function markRead(newest: string) {
    if (!isOpen || newest === seen) return
    try {
      await call('read', { chat_id }, crypto.randomUUID())
      seen = newest
      void refreshInbox()
    } catch {
      // the next pass tries again
    }
  }

  /** A bot has a few seconds to say something to whoever pressed one of its buttons. */
  async function press(message_id: string, data: string) {
    const asked = await change('callback', { chat_id, message_id, data })
    if (!asked) return
    const { callback_query_id } = asked
    for (let look = 0; look < ANSWER_LOOKS; look += 1) {
      await new Promise((resolve) => setTimeout(resolve, ANSWER_MS))
      if (!isOpen) return
      const { text, show_alert } = await call('callback.result', { chat_id, callback_query_id })
      if (!text || !isOpen) continue
      if (show_alert) showAlert('Ответ бота', text)
      else store.setState({ notice: text })
      return
    }
  }

  return {
    chatId: chat_id,
    store,
    draft,
    submit: createSending({
      chatId: chat_id,
      draft,
      act,
      isBusy: () => store.getState().busy,
      reload: reload.fresh,
    }),
    attach: createAttaching({
      upload,
      chooseFiles,
      draft,
      setBusy: (busy) => store.setState({ busy }),
      tell,
    }),

    /** From now on it is on the screen. `atNewest`: not where somebody was reading further up. Gives its end. */
    open(atNewest = true) {
      isOpen = true
      isAtNewest = atNewest
      if (atNewest) {
        pages = 1
        store.setState(({ messages }) => ({ notice: '', messages: messages.slice(-PAGE) }))
      }
      const stop = whileVisible(appState, PASS_MS, () => void reload.join())
      return () => {
        isOpen = false
        stop()
      }
    },
    /** Told by the list whenever it was moved. */
    moved: (atNewest: boolean) => void (isAtNewest = atNewest),
    showOlder() {
      pages += 1
      return reload.fresh()
    },

    /** A button that writes for somebody; what they are writing themselves stays. */
    say: (text: string) => change('sendMessage', { chat_id, text, entities: [] }),
    press: (message_id: string, data: string) => press(message_id, data).catch(() => {}),
    pin: ({ id: message_id, pinned }: CloudMessage) =>
      change(pinned ? 'unpinChatMessage' : 'pinChatMessage', { chat_id, message_id }),
    remove: ({ id: message_id }: CloudMessage) => change('deleteMessage', { chat_id, message_id }),

    subscribe: () => change('subscribe', { chat_id }),
    block: (blocked: boolean) => change('block', { chat_id, blocked }),
    async mute(muted: boolean) {
      const done = await change('mute', { chat_id, muted })
      if (done) store.setState({ notice: muted ? 'Уведомления выключены' : 'Уведомления включены' })
    },
    /** True when the chat is left. A closed one can't even be asked for any more. */
    leave: async () => !!(await act('leaveChat', { chat_id }, () => {})) && isOpen,

    async openFile(fileId: string) {
      try {
        const file = await download(fileId)
        if (!isOpen) return
        if (file) saveFile(file.bytes, file.name)
        else tell('Доступ к файлу прекращён')
      } catch (error) {
        tell(messageOf(error, 'Не удалось открыть файл'))
      }
    },
  }
}
