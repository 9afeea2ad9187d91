// An open AI room: its requests, its tasks and their answers, joined for as long as the chat stays open.
import { createStore } from 'zustand/vanilla'
import { i18n } from '../../../i18n/index.ts'
import type { Conversation, Message, MountedMessenger } from '../../../messaging/index.ts'
import type { AppState } from '../../../service/surroundings.ts'
import type { Brain } from '../../brain/index.ts'
import { getCachedBrainTaskSnapshots } from '../../brain/runs.ts'
import { AiRoomViewScope } from '../../brain/view.ts'
import type { RoomPlace } from '../place.ts'
import { createDatabaseLook, createProposals } from '../proposals/index.ts'
import { addressedAgents } from '../requests/mentions.ts'
import { createRoomRequests } from '../requests/requests.ts'
import { createUnheard } from '../requests/unheard.ts'
import { createTaskBoard } from '../tasks/board.ts'
import { createTaskCommands } from '../tasks/commands.ts'
import { createAnswers } from './answers.ts'
import { createRoomAutomation } from './automation.ts'
import type { RoomData } from './data.ts'
import { createTaskFollowing } from './following.ts'
import { createTaskEditors } from './editors.ts'
import { createPictures } from './pictures.ts'

export type OpenAiRoom = ReturnType<typeof openAiRoom>
export type AiRoomSurroundings = {
  conversationId: string
  userId: string
  conversation: () => Conversation | undefined
  messenger: MountedMessenger
  appState: Pick<AppState, 'isActive' | 'observe'>
  isShown: () => boolean
  showAlert: (title: string, message?: string) => void
  openMessage: (message: Message) => void
}

/**
 * The order of creation follows what each part needs: the board takes what becomes known of tasks,
 * proposals give requests their pending action, and requests lend untilHeard, decide and untilSent
 * to commands and answers. Parts that have to be ended again when the room leaves the screen are
 * started in show(), not here.
 */
export function openAiRoom({
  conversationId: roomId,
  userId,
  conversation,
  messenger,
  appState,
  isShown,
  showAlert,
  openMessage,
  brain,
  data,
}: AiRoomSurroundings & { brain: Brain; data: RoomData }) {
  const { t } = i18n
  const view = new AiRoomViewScope()
  // The board hands this token back with its replies. Once the view selects another room, the
  // token no longer owns the view, and the board stops changing its store.
  const token = view.select(roomId, userId)
  const scope = brain.runs.forActor(userId)
  const place: RoomPlace = {
    roomId,
    userId,
    // A function, so that a change of language reaches the next request of a room that is already
    // open.
    locale: () => i18n.language,
    scope,
    view,
    token,
    // Stricter than the scope alone: commands start nothing while the room is hidden, whereas the
    // board still remembers replies as long as the scope is current.
    current: () => scope.current() && isShown(),
  }
  const board = createTaskBoard({ roomId, scope, view, token })
  for (const snapshot of getCachedBrainTaskSnapshots(roomId, scope)) board.apply(snapshot)

  // `following` is a const further down, so it can only be read later, inside the arrow. Handing
  // over `following.changed` itself would throw here.
  const automation = createRoomAutomation({ place, data, changed: () => following.changed() })
  const proposals = createProposals({ place, board, data, brain, messenger, showAlert, t })
  const unheard = createUnheard({ place, messenger, data })
  const requests = createRoomRequests({
    place,
    board,
    brain,
    messenger,
    conversation,
    userName: () => conversation()?.members.find(({ id }) => id === userId)?.displayName ?? 'User',
    listAgents: () => data.listAgentsInRoom(roomId),
    providerConnectionId: () => data.getRoomCustomProviderConnectionId(roomId),
    pendingAction: proposals.pendingAction,
    unheard,
    showAlert,
    t,
  })
  const commands = createTaskCommands({
    place,
    board,
    operations: brain.tasks,
    // The data layer calls the room `conversationId`; the task, question, version and command id
    // pass through unchanged.
    closeWaitingQuestion: ({ roomId: conversationId, ...question }) =>
      data.closeWaitingQuestion({ conversationId, ...question }),
    rememberDismissed: (taskId) => data.dismissBrainTaskCard(userId, roomId, taskId),
    async sendText(text) {
      await messenger.sendText(roomId, text)
    },
    untilHeard: requests.untilHeard,
    submit: requests.decide,
    showAlert,
    t,
  })
  const answers = createAnswers({
    place,
    board,
    // The answer waits until the request behind its task counts as sent. If that wait rejects,
    // nothing is delivered.
    async deliver(room, result, isNews) {
      await requests.untilSent(result.taskId)
      return brain.deliverBrainText(room, result, isNews)
    },
    readDatabase: createDatabaseLook({ place, data, messenger, showAlert, t }),
  })
  const pictures = createPictures({ place, board, brain })
  const following = createTaskFollowing({ place, board, operations: brain.tasks, appState })
  const editors = createTaskEditors({ place, board, commands, messenger, showAlert, t })
  const history = createStore(() => ({ isOpen: false }))
  const agents = createStore<ReturnType<typeof addressedAgents>>(() => [])

  /** Cards that this person took away, on this computer, in earlier visits. */
  let asked = ''
  async function readDismissed() {
    const ids = board.store.getState().snapshots.map(({ runtime }) => runtime.taskId)
    const key = ids.toSorted().join()
    if (!ids.length || key === asked) return
    // Set before the wait, so that a board change in the meantime doesn't start the same read
    // again.
    asked = key
    const dismissed = await data.dismissedBrainTaskCards(userId, roomId, ids).catch(() => [])
    // `dismissed` replaces the whole set. The present one is read after the wait and added, or a
    // card taken away meanwhile would come back.
    commands.dismissed([...commands.store.getState().dismissed, ...dismissed])
  }

  return {
    place,
    board,
    requests,
    commands,
    answers,
    pictures,
    automation,
    following,
    editors,
    history,
    agents,
    proposals,
    openMessage,
    showAlert,
    begin: requests.begin,
    addUnheard: unheard.add,

    /** An option of a question that nobody waits for: a message like any other. */
    async say(text: string) {
      const request = requests.begin({ text, files: [], replyTo: null })
      try {
        // When `begin` returns nothing, the optional call skips its argument too, and no message
        // is sent.
        request?.sent(await messenger.sendText(roomId, text))
      } catch {
        // The request learns of the failure; the caller of `say` gets no rejection.
        request?.failed()
      }
    },

    /** Earlier or present ones that the history could show. */
    hasTasks: () => board.store.getState().snapshots.length > 0 || !!following.store.getState().cursor,
    toggleHistory: () => history.setState(({ isOpen }) => ({ isOpen: !isOpen })),

    /** Comes on the screen; the answer takes it off again. */
    show(): () => void {
      // Needed once by hand: the subscription below reports later changes, but cached tasks are on
      // the board already.
      void readDismissed()
      // The state is a bare array, so `true` makes the store replace it. A merge would turn it
      // into a plain object.
      void data.listAgentsInRoom(roomId).then(
        (listings) => agents.setState(addressedAgents(listings, t), true),
        () => {}, // they can still be called by name
      )
      const ends = [
        following.show(),
        answers.show(),
        pictures.show(),
        automation.show(),
        proposals.show(),
        unheard.show(requests.hear),
        board.store.subscribe(() => void readDismissed()),
        // every request begins with a message, and every answer is one
        messenger.store.subscribe(({ messages }, before) => {
          // Compares the id of the newest message alone. A message that merely changes its status,
          // or news in another room, leaves the tasks unread.
          if (messages[roomId]?.at(-1)?.id !== before.messages[roomId]?.at(-1)?.id) following.changed()
        }),
      ]
      return () => ends.forEach((end) => end())
    },
  }
}
