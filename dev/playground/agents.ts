// A made-up room with agents. What its tasks are at is told from outside: `agents.tell([…])` on the page.
import type { SupabaseClient } from '@supabase/supabase-js'

import type { LoadAi } from '../../src/ai/AiProvider.tsx'
import { createRoomActivity } from '../../src/ai/activity/roomActivity.ts'
import { createBrain } from '../../src/ai/brain/index.ts'
import { isTerminalBrainTask } from '../../src/ai/brain/tasks/cards.ts'
import type { AiPlatformRepository, RoomActivitySnapshot } from '../../src/ai/data/index.ts'
import type { Message, Messenger, MessengerState } from '../../src/messaging/index.ts'
import { dressed } from '../../src/messaging/testing/dressed.ts'
import { appState } from '../../src/page/appState.ts'
import type {
  AiRunRequest,
  AiRunResult,
  BrainTaskSnapshot,
} from '../../supabase/functions/_brain/rules/wire.ts'
import { ME } from './people.ts'

/**
 * Has to be the id of the first chat in the state that `madeUpRoom` gets: the room is made of that
 * chat, but its messages are looked up under this id.
 */
const ROOM = 'chat0'
const MINUTE = 60_000

const agents = {
  analyst: {
    id: 'analytics-agent',
    name: 'Аналитик',
    role: 'Специалист по аналитике и отчётности',
    emoji: '📈',
  },
  brain: { id: 'ruvo-brain', name: 'Talvek Brain', role: 'Оркестратор', emoji: '🧠' },
}
const model = { kind: 'llm', provider: 'anthropic', id: 'claude-sonnet-5' } as const

/**
 * An agent's answer is sent under `ME` like the person's own messages; only the `agent` field
 * tells them apart.
 */
const said: Pick<Message, 'senderId' | 'plaintext' | 'agent'>[] = [
  {
    senderId: 'lena',
    plaintext: 'Предзаказ открываем в четверг. На рекламу есть 150 000 ₽, надо решить, куда их направить',
  },
  {
    senderId: ME,
    plaintext: 'Сравните весенний запуск с планом на осень. Что в прошлый раз приносило заказы?',
  },
  {
    senderId: ME,
    agent: { ...agents.analyst, model },
    plaintext:
      'Больше половины весенних заказов принесло **письмо подписчикам**, хотя на него ушло меньше всего денег.\n\n- **Письмо:** 212 заказов, 38 ₽ за заказ\n- **Посты у блогеров:** 94 заказа, 510 ₽\n- **Баннеры:** 41 заказ, 1 290 ₽\n\nОсенью я бы начал с письма, а баннеры оставил только для тех, кто уже был на сайте.',
  },
  { senderId: ME, plaintext: 'Отлично. Подготовьте письмо подписчикам и две темы на выбор' },
]

/** The first chat becomes the room, and ends with a talk with its agents. */
export function madeUpRoom({ conversations, messages, ...state }: MessengerState): MessengerState {
  const [chat, ...others] = conversations
  const title = 'Осенняя коллекция'
  const people = { [ME]: 'Анна', lena: 'Лена Соколова', artyom: 'Артём Гусев' }
  // The talk is dated back from now, a minute apart: with four messages the first is four minutes
  // old and the last one minute, so none lies in the future.
  const talk = said.map((one, at): Message => ({
    ...one,
    id: `${ROOM}-agents-${at}`,
    conversationId: ROOM,
    kind: 'text',
    createdAt: new Date(Date.now() + (at - said.length) * MINUTE).toISOString(),
    status: 'read',
  }))
  const members = Object.entries(people).map(([id, displayName]) => ({ id, handle: id, displayName }))
  const room = {
    ...chat,
    type: 'group' as const,
    title,
    avatar: 'ОС',
    memberCount: members.length,
    members,
    aiRoom: { provider: 'auto', teamMode: 'auto', allowWeb: true, allowImages: true },
  }
  // In the chat as it was, the other person's messages carry the chat's own id as their sender. A
  // room has no such member, so they are handed to Лена.
  const fromLena = (message: Message) =>
    message.senderId === ROOM ? { ...message, senderId: 'lena' } : message
  // The state that came in stays as it was: the changed lists are new ones, and the talk goes
  // behind the older messages.
  return {
    ...state,
    conversations: [room, ...others],
    messages: { ...messages, [ROOM]: [...messages[ROOM].map(fromLena), ...talk] },
  }
}

const schedule = {
  id: 'workflow',
  title: 'Отчёт о рекламе',
  trigger_definition: {
    enabled: true,
    type: 'schedule',
    timezone: 'Europe/Moscow',
    times: ['09:00', '18:30'],
  },
  activated_at: null,
  created_at: new Date().toISOString(),
}

/** What a service says of the steps that agents propose; nothing ever happens. */
const reviews: Pick<AiPlatformRepository, 'prepareServerCommand' | 'prepareDeveloperAction'> = {
  // Only `rm` as a word of its own makes a command dangerous: `rm -rf build` is, while `npm run
  // format` is ordinary although "format" contains the same letters.
  prepareServerCommand: async (id, command) => ({
    confirmationToken: '',
    risk: /\brm\b/.test(command) ? 'dangerous' : 'ordinary',
    command,
    reason: '',
    connection: {
      id,
      name: 'Витрина',
      host: '',
      port: 22,
      username: '',
      authType: 'password',
      workingDirectory: '~',
    },
  }),
  prepareDeveloperAction: async (draft) => ({ ...draft, draftId: '', targetBranch: 'master' }),
}

/** Agents that answer at once, with what they were told to. */
export function madeUpAgents(
  { ai: load, messenger }: { ai: LoadAi | null; messenger: Messenger },
  isScheduled: boolean,
) {
  // The one answer that `invoke` reads and `tell` changes in place, so a new telling reaches
  // clients that are already made.
  const told: AiRunResult = { agents: [], finalAnswer: '', taskSnapshots: [], imageResults: [] }
  let activity: RoomActivitySnapshot = { actorId: ME, available: true, rooms: {} }
  // Does nothing until someone watches, so `tell` may be called before that.
  let listOfChats = (_activity: RoomActivitySnapshot) => {}

  const invoke = async (_name: string, { body }: { body: AiRunRequest }) => {
    // A request that names a task already told gets that task's snapshot alone; any other request
    // gets the whole result.
    const task = told.taskSnapshots?.find(({ runtime }) => runtime.taskId === body.runtimeTaskId)
    return { data: task ?? told, error: null }
  }
  const rpc = async () => ({ data: { delivered: true, messageId: null }, error: null })
  // Only `functions.invoke` and `rpc` exist here. The cast hides this from the type checker, so a
  // brain that used another part of the client would fail when it runs.
  const client = { functions: { invoke }, rpc } as unknown as SupabaseClient

  async function make() {
    // `ai` may be null, which shows only when `load` is called: the promise then rejects.
    const { platform: real, ...ai } = await load!()
    const platform: AiPlatformRepository = dressed(real, {
      ...reviews,
      listAgentsInRoom: async () =>
        (await real.listListings()).slice(0, 3).map((listing) => ({ ...listing, isOfProject: false })),
      getActiveRoomWorkflowStatus: async () => (isScheduled ? schedule : undefined),
      // Tells the watcher the present state at once, so that tasks told earlier aren't lost. Only
      // the latest watcher is remembered, and disposing of it doesn't make it forgotten.
      watchRoomTaskActivity(_actor: string, _rooms: readonly string[], onChange: typeof listOfChats) {
        listOfChats = onChange
        onChange(activity)
        return { refresh: async () => {}, setActive() {}, dispose() {} }
      },
    })
    // The spread comes first so that these three replace what was loaded. The activity has to get
    // the dressed platform, since that is where `tell` reaches its watcher.
    return {
      ...ai,
      platform,
      activity: createRoomActivity({ platform, messenger, appState }),
      brain: createBrain({ client, messenger }),
    }
  }
  let made: ReturnType<typeof make> | undefined

  return {
    // Keeps the promise rather than its result, so calls made while the first is still loading
    // share the same activity and brain.
    load: () => (made ??= make()),

    tell(tasks: BrainTaskSnapshot[], more: Partial<AiRunResult> = {}) {
      // `told` has to be filled before the event below, whose listeners run at once. `tasks` wins
      // over any `taskSnapshots` in `more`; member activity is emptied unless `more` brings it,
      // and the other fields keep their last values.
      Object.assign(told, { memberActivity: [], ...more, taskSnapshots: tasks })
      document.dispatchEvent(new Event('resume')) // an open room looks at once
      // Finished tasks don't count in the list of chats. Three open tasks, two of them with the
      // same status, give that status 2 and the other 1; when all are finished, the room stays
      // with no counts.
      const open = tasks.filter((task) => !isTerminalBrainTask(task))
      const counts = Object.groupBy(open, ({ runtime }) => runtime.status)
      const inRoom = Object.fromEntries(
        Object.entries(counts).map(([status, { length }]) => [status, length]),
      )
      activity = { ...activity, rooms: { [ROOM]: inRoom } }
      listOfChats(activity)
    },
  }
}
