// One open chat of one person. All that belongs to it is made here and lives as long as the chat stays open, also
// behind other screens. Another chat gets a view of its own: nothing of this one can reach it.
import { createStore } from 'zustand/vanilla'

import type { LoadAi } from '../ai/AiProvider.tsx'
import type { Calls, LoadCallHistories } from '../calls/index.ts'
import type { Notices } from '../page/notices/index.ts'
import type { AppStateChange } from '../page/appState.ts'
import { prepareStickerAttachment } from '../media/stickers/index.ts'
import type { Message, MountedMessenger } from '../messaging/index.ts'
import type { NotePlayer } from '../media/video/notes/player.ts'
import { stillsOf } from '../media/video/stills.ts'
import { createAiRoom } from './aiRoom.ts'
import { createPictureSizes } from './bubble/sizes.ts'
import { createForwarding } from './actions/forward/forwarding.ts'
import { createMessageActions } from './actions/menu.ts'
import { createOperations } from './actions/operations.ts'
import { createSelection } from './actions/selection.ts'
import { createTakeOut } from './actions/takeOut.ts'
import { createChatCalls } from './calls/chatCalls.ts'
import { createAttaching } from './composer/attach/attaching.ts'
import { createDraft, hasContent } from './composer/draft.ts'
import { createExpression } from './composer/expression/expression.ts'
import type { Camera } from './composer/recording/note/noteRecorder.ts'
import { createRecording, isBusy } from './composer/recording/recording.ts'
import { createStickers } from './composer/stickers.ts'
import { createSubmit } from './composer/submit.ts'
import { createSearch } from './header/search.ts'
import { createLayers } from './layers.ts'
import { createFiles } from './media/files.ts'
import { createFilms } from './media/films.ts'
import { createPlaying } from './media/playing.ts'
import { createChatMenu } from './menu/chatMenu.ts'
import { createVoices } from './media/voices.ts'
import { createFollow } from './timeline/follow.ts'
import { createPaging } from './timeline/history/paging.ts'
import { createReading } from './timeline/history/reading.ts'
import { placesOfCalls } from './timeline/rows/calls.ts'
import { createRows } from './timeline/rows/rows.ts'
import { createSync } from './timeline/history/sync.ts'
import { createViewport } from './timeline/history/viewport.ts'
import { createDocuments } from './viewers/documents.ts'
import { createViewers } from './viewers/viewers.ts'

/**
 * Derived from what the factory returns, so a part added there is known to everyone who uses the
 * view.
 */
export type ChatView = ReturnType<typeof createChatView>

/** What a view needs of the page around it. */
export type ChatSurroundings = {
  messenger: MountedMessenger
  calls: Calls
  loadCallHistories: LoadCallHistories | null
  /** Null while the AI platform is switched off. */
  loadAi: LoadAi | null
  notices: Pick<Notices, 'setActiveConversation' | 'isConversationOpen'>
  appState: {
    isActive(): boolean
    isVisible(): boolean
    /**
     * The answer ends the observing; the view calls it when the chat leaves the screen.
     */
    observe(listener: (change: AppStateChange) => void): () => void
  }
  showAlert: (title: string, message?: string) => void
  writeClipboard: (text: string) => Promise<void>
  playSendSound: () => void
  now: () => number
}

/**
 * One shared array, so a chat without messages gives the same object each time it is asked.
 */
const NO_MESSAGES: readonly Message[] = []

/**
 * Makes the parts in the order in which they need each other. Where one needs a part that is made
 * further down, as `follow` needs `search`, it gets a function that reads the name when called;
 * calling it while the parts are still being made would throw. What follows the messenger's
 * messages starts in `show`, not here.
 */
export function createChatView({
  conversationId,
  userId,
  messenger,
  calls: engine,
  loadCallHistories: loadHistories,
  loadAi,
  notices,
  appState,
  showAlert,
  writeClipboard,
  playSendSound: play,
  now,
}: ChatSurroundings & { conversationId: string; userId: string }) {
  // Changed only by `show` and by the function it returns. Parts get `isShown` rather than the
  // value, so after waiting for something they can ask again.
  let shown = false
  const isShown = () => shown
  const state = () => messenger.store.getState()
  const messages = () => state().messages[conversationId] ?? NO_MESSAGES

  // Looked up anew at each call, so it never gives an outdated conversation; undefined when the
  // list has none with this id.
  const conversation = () => state().conversations.find(({ id }) => id === conversationId)

  // Gathers the reasons for which playing has to wait, each under a name such as 'overlay', 'call'
  // or 'hidden'.
  const playing = createPlaying()
  /** Not into a call: everybody there would hear it. */
  const playSendSound = () => playing.isWaitingFor('call') || play()

  const layers = createLayers()
  const follow = createFollow({
    conversationId,
    userId,
    messenger,
    isShifted: () => state().history[conversationId]?.hasLater ?? false,
    isShown,
    endSearch: () => search.close(),
    showAlert,
  })
  const search = createSearch({
    layers,
    show: follow.show,
    // Only calls that can have a row are given. If earlier messages are still to be loaded, a call
    // older than the first loaded message is left out, as the list leaves it out too. Without a
    // history record there are none.
    shownCalls() {
      const span = state().history[conversationId]
      const { items } = calls.store.getState()
      return span ? placesOfCalls(messages(), items.toReversed(), span).map(({ call }) => call) : []
    },
  })
  const selection = createSelection({ layers })
  const actions = createMessageActions({ layers, now })
  const draft = createDraft({ layers })
  const operations = createOperations({
    conversationId,
    userId,
    messenger,
    writeClipboard,
    // The whole selection goes, while the draft is told which messages are gone.
    messagesDeleted(ids) {
      selection.clear()
      draft.messagesDeleted(ids)
    },
    showAlert,
  })
  const expression = createExpression({ layers, draft })
  const forwarding = createForwarding({
    layers,
    messenger,
    playSendSound,
    forwarded: selection.clear,
    showAlert,
  })
  const menu = createChatMenu({
    conversationId,
    userId,
    conversation,
    messenger,
    layers,
    // `calls` is made further down; this runs only once a history has been cleared.
    historyCleared() {
      calls.refresh()
      selection.clear()
      draft.clear()
    },
    showAlert,
    now,
  })
  const attaching = createAttaching({
    layers,
    draft,
    messenger,
    messages,
    // Needs both: the platform switched on and a conversation that has an AI room. The
    // conversation is read at each call, so a room that appears later counts.
    hasAgents: () => !!loadAi && !!conversation()?.aiRoom,
    isShown,
    showAlert,
  })
  const aiRoom = createAiRoom({
    conversationId,
    userId,
    conversation,
    load: loadAi,
    messenger,
    appState,
    isShown,
    showAlert,
    // Anything but a video opens as a series of one photo, hence index 0.
    openMessage: ({ id, kind }) =>
      viewers.open(
        kind === 'video' ? { kind: 'video', messageId: id } : { kind: 'photos', ids: [id], index: 0 },
      ),
  })
  const submit = createSubmit({
    conversationId,
    messenger,
    draft,
    aiRoom,
    playSendSound,
    isShown,
    showAlert,
  })
  const stickers = createStickers({
    conversationId,
    userId,
    messenger,
    draft,
    prepare: prepareStickerAttachment,
    playSendSound,
    isShown,
    showAlert,
  })
  const files = createFiles({ conversationId, messenger, messages })
  const viewers = createViewers({ layers, playing, showAlert })
  const documents = createDocuments({ files, viewers, isShown })
  // `engine` is the page's calling service; `calls` is this chat's own part built on it, and the
  // name the functions above refer to.
  const calls = createChatCalls({
    conversationId,
    userId,
    conversation,
    engine,
    loadHistories,
    playing,
    callsChanged: selection.callsChanged,
    callsDeleted: selection.clear,
    showAlert,
  })
  // From here on each line ties a reason to the state of one part: playing waits for as long as
  // the condition holds there.
  playing.waitWhile('overlay', calls, ({ toDelete }) => toDelete.length > 0)
  // This `selection` is a field of the menu's state, not the chosen rows above.
  playing.waitWhile('overlay', actions, ({ selection }) => !!selection)
  playing.waitWhile('overlay', attaching, ({ isSheetOpen }) => isSheetOpen)
  playing.waitWhile('panel', expression, ({ isOpen }) => isOpen)
  playing.waitWhile('overlay', viewers, ({ viewed }) => !!viewed)
  playing.waitWhile('overlay', operations, ({ toDelete }) => toDelete.length > 0)
  // Here too `messages` is a field of the forwarding state, not the function above.
  playing.waitWhile('overlay', forwarding, ({ messages }) => messages.length > 0)
  playing.waitWhile('overlay', menu, ({ open }) => open !== null)
  // A new view isn't on screen yet, so it starts out waiting. The function ends that wait; null
  // means that none is held.
  let comeBack: (() => void) | null = playing.waitFor('hidden')

  const stills = stillsOf(messenger.foundation?.caches)
  const films = createFilms({ now, stills })
  // Holds the promise, not the player, so that two callers during the loading share one player.
  let notes: Promise<NotePlayer> | undefined

  // Made here and not by the recorder, which is loaded only when needed, so the screen can
  // subscribe before there is one.
  const camera: Camera = { store: createStore(() => ({ picture: null })) }
  const voices = createVoices({ conversationId, messenger, messages, files, playing, selection, now })
  const recording = createRecording({
    recorders: {
      // Each recorder's code is imported only when that kind of recorder is asked for.
      audio: async () => {
        const { createVoiceRecorder } = await import('./composer/recording/voiceRecorder.ts')
        return createVoiceRecorder({ showAlert, lend: attaching.lend })
      },
      video: async () => {
        const { createNoteRecorder } = await import('./composer/recording/note/noteRecorder.ts')
        return createNoteRecorder({ camera, showAlert, lend: attaching.lend })
      },
    },
    // The reply is taken from the draft and the AI request begun before the sending is awaited.
    // What is written meanwhile therefore can't change what this recording answers.
    async send(recorded) {
      const replyTo = draft.takeReply()
      const request = aiRoom.begin({ text: '', files: [recorded], replyTo })
      try {
        const messageId = await messenger.sendAttachment(conversationId, recorded, replyTo?.id)
        playSendSound()
        // There may be no request, hence the question marks. If there is one, it is told either
        // the id of the sent message or that the sending failed.
        request?.sent(messageId)
      } catch (error) {
        request?.failed()
        // Puts back the reply that was taken above, so that another try answers the same message.
        if (replyTo) draft.reply(replyTo)
        // Passed on, because the recording has to learn that its file wasn't sent.
        throw error
      }
    },
    // Content in the draft or a single chosen row is enough to say no.
    isFree: () => !hasContent(draft.store.getState()) && !selection.store.getState().ids.size,
    isInCall: () => playing.isWaitingFor('call'),
    now,
    showAlert,
  })
  playing.waitWhile('recordingVoice', recording, ({ mode, phase }) => mode === 'audio' && isBusy(phase))
  playing.waitWhile('recordingNote', recording, ({ mode, phase }) => mode === 'video' && isBusy(phase))
  // Going off screen or into a call interrupts a recording. Other reasons, such as an overlay,
  // don't; nor does the recording's own reason, which passes through this same store.
  playing.store.subscribe(() => {
    if (playing.isWaitingFor('hidden') || playing.isWaitingFor('call')) recording.interrupt()
  })

  const isLookedAt = () => notices.isConversationOpen(conversationId)
  const reading = createReading({ conversationId, messenger, isLookedAt, now })
  const viewport = createViewport({ conversationId, userId, messenger, reading, files, isLookedAt })
  const paging = createPaging({ conversationId, messenger, loadEarlierCalls: calls.loadEarlier })
  // Gives a function and starts nothing yet: `show` calls it, and gets back the one that stops it.
  const startSync = createSync({ conversationId, messenger, appState, now })

  function messagesChanged() {
    // These three are handed the messages. Files and voices were given the function when they were
    // made.
    for (const part of [follow, search, selection]) part.messagesChanged(messages())
    files.messagesChanged()
    voices.messagesChanged()
  }

  return {
    key: `${userId}:${conversationId}`,
    conversationId,
    userId,
    layers,
    follow,
    viewport,
    paging,
    search,
    selection,
    calls,
    actions,
    draft,
    operations,
    forwarding,
    menu,
    takeOut: createTakeOut({ showAlert }),
    attaching,
    expression,
    submit,
    aiRoom,
    recording,
    voices,
    stickers,
    camera,
    files,
    pictures: createPictureSizes({ messenger }),
    stills,
    films,
    /** What plays video notes, loaded for the first of them. */
    notes: () =>
      (notes ??= import('./media/notes.ts').then(({ createNotes }) =>
        createNotes({ stills, films, playing, selection }),
      )),
    viewers,
    documents,
    playing,
    rowsOf: createRows(),
    // Searches the loaded messages only. The id of an album photo that is still a placeholder
    // gives undefined.
    message: (id: string) => messages().find((message) => message.id === id),

    /** Before the way back leads out of the chat, it takes away what lies over its messages. */
    mayGoBack: () => !shown || !layers.back(),

    /** The chat comes on screen; the answer takes it off again. */
    show(): () => void {
      // Set before the parts are told of the messages, so that whoever asks `isShown` meanwhile
      // hears yes.
      shown = true
      notices.setActiveConversation(conversationId)
      // Catches up with what came in while nobody listened; the subscription below reports later
      // changes only.
      messagesChanged()
      const stopListening = messenger.store.subscribe((next, before) => {
        // The store also changes for other chats. Comparing this chat's array by identity passes
        // over those changes.
        if (next.messages[conversationId] !== before.messages[conversationId]) messagesChanged()
      })
      // Does nothing at first, so that the function below can call it without asking.
      let seenAgain = () => {}
      function lookAtWindow() {
        // Ends the previous wait before a new one may begin, so at most one 'unseen' is held. If
        // the chat comes up in an invisible window, playing waits; the next focus with the window
        // visible ends that wait and begins none.
        seenAgain()
        seenAgain = appState.isVisible() ? () => {} : playing.waitFor('unseen')
      }
      lookAtWindow()
      const stopWatching = appState.observe((change) => {
        // Other changes neither end the wait nor count as looking at the chat again.
        if (change !== 'focus') return
        lookAtWindow()
        reading.lookedAtAgain()
      })
      const stopSync = startSync()
      const stopFiles = files.show()
      const stopCalls = calls.show()
      const hideAiRoom = aiRoom.show()
      // Ends the wait begun when the view was made or last hidden. There is none if the chat was
      // hidden and shown again within the same task.
      comeBack?.()
      comeBack = null
      return () => {
        shown = false
        notices.setActiveConversation(null)
        stopListening()
        stopWatching()
        // A wait for 'unseen' must not outlast this showing, as the next one would know nothing of
        // it and couldn't end it.
        seenAgain()
        stopSync()
        stopFiles()
        stopCalls()
        hideAiRoom()
        // A window made wide or narrow draws everything anew: what sounds and records goes on.
        queueMicrotask(() => {
          // By now a redrawn chat has called `show` again, so `shown` is true and nothing is
          // interrupted. After hide, show and hide within one task two of these run: the first
          // begins the wait, and the second keeps it, since a second wait would overwrite the only
          // function that ends the first.
          if (!shown) comeBack ??= playing.waitFor('hidden')
        })
        reading.stop()
        actions.clear()
      }
    },
  }
}
