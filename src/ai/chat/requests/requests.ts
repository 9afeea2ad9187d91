// What is written in an AI room is also a request to its agents: sent as soon as the message is, followed to its end,
// and answered in the chat.
import { createStore, type StoreApi } from 'zustand/vanilla'
import type { AiRunResult, AssistantContextItem } from '../../../../supabase/functions/_brain/rules/wire.ts'
import type { i18n } from '../../../i18n/index.ts'
import type { Attachment, Conversation, Message, MessageAgent, Messenger } from '../../../messaging/index.ts'
import { errorText } from '../../../ui/errorText.ts'
import { brainAgent } from '../../brain/brainAgent.ts'
import { AgentsDeafError, AgentsOutOfReachError, BrainQuestionChangedError } from '../../brain/call.ts'
import { AiRunCancelledError, isAiRunCancelled, pause } from '../../brain/cancelled.ts'
import type { Brain } from '../../brain/index.ts'
import type { AiRoomRunScope } from '../../brain/runs.ts'
import { shouldPostBrainAnswer } from '../../brain/tasks/cards.ts'
import type { AgentListing } from '../../data/records/index.ts'
import { buildAssistantContext, replyTargetOf } from '../context.ts'
import type { RoomPlace } from '../place.ts'
import type { TaskBoard } from '../tasks/board.ts'
import type { RuntimeOptions } from '../tasks/commands.ts'
import { appContextOf } from './appContext.ts'
import { createCarriedFiles } from './carried.ts'
import { mentionedAgentTemplate, mentionsOtherMember } from './mentions.ts'
import type { Unheard } from './unheard.ts'
import { untilSent } from './untilSent.ts'
import { readVoice, type Voice } from './voice.ts'

/** What was sent from the composer. */
export type Sent = {
  text: string
  files: readonly Attachment[]
  replyTo: Message | null
}

/** One request: what was sent, and as which message. */
type Asked = {
  sent: Sent
  sentId?: string | undefined
  options?: RuntimeOptions
  voice?: Promise<Voice> | undefined
}
type RequestsState = {
  /** Whether this page has a request under way, and whether it was just told to stop. */
  running: boolean
  stopping: boolean
  /** Those that have no way to the agents. */
  waiting: ReadonlySet<AbortController>
}
type Working = {
  run: AbortController
  startedAt: number
  activity: Promise<string | undefined>
  reading: Reading
}
/** What a request carries beside its words is read while those are being sent. */
type Reading = {
  agents: Promise<readonly AgentListing[]>
  connection: Promise<string | undefined>
  history: Promise<readonly Message[]>
}

/** A thinking row that only flashes up looks like a fault. */
const SHORTEST_MS = 1_800
const VIDEOS = 12
const AGAIN_MS = 5_000
const CANCELLED_AFTER_MS = [0, 3_000, 12_000]
/** What agents can take in without a word to it. */
const TAKEN: readonly Attachment['kind'][] = ['image', 'document', 'audio']
/** Stands where words are expected, until the service has heard them. */
const VOICE = '[voice message]'
const OF_MESSAGE = 'message-'

/** By it the service knows a request again, however often it comes. */
const requestKeyOf = (messageId: string) => `${OF_MESSAGE}${messageId}`
const messageIdOf = (requestKey = '') =>
  requestKey.startsWith(OF_MESSAGE) ? requestKey.slice(OF_MESSAGE.length) : undefined

/** Requests go on while their room is closed, and are found again when it opens. */
const states = new WeakMap<AiRoomRunScope, Map<string, StoreApi<RequestsState>>>()

function stateOf({ scope, roomId }: RoomPlace) {
  const rooms = states.get(scope) ?? new Map<string, StoreApi<RequestsState>>()
  const state =
    rooms.get(roomId) ??
    createStore<RequestsState>(() => ({ running: false, stopping: false, waiting: new Set() }))
  states.set(scope, rooms.set(roomId, state))
  return state
}

export function createRoomRequests({
  place,
  board,
  brain,
  messenger,
  conversation,
  userName,
  listAgents,
  providerConnectionId,
  pendingAction,
  unheard,
  showAlert,
  t,
}: {
  place: RoomPlace
  board: TaskBoard
  brain: Pick<Brain, 'runAiAgents' | 'deliverBrainImage' | 'tasks'>
  messenger: Pick<
    Messenger,
    | 'store'
    | 'sendAgentText'
    | 'sendText'
    | 'deleteMessages'
    | 'loadAllConversationMessages'
    | 'restoreConversationAttachment'
    | 'restoreConversationImages'
    | 'restoreConversationDocuments'
  >
  conversation: () => Conversation | undefined
  userName: () => string
  listAgents: () => Promise<readonly AgentListing[]>
  providerConnectionId: () => Promise<string | undefined>
  pendingAction: () => string
  unheard: Pick<Unheard, 'keep' | 'forget'>
  showAlert: (title: string, message: string) => void
  t: typeof i18n.t
}) {
  const { roomId, scope } = place
  const store = stateOf(place)
  const carried = createCarriedFiles({ place, messenger })
  /** Voice messages are for people then, until the room is opened anew. */
  let areDeaf = false

  function setWaiting(run: AbortController, isWaiting: boolean) {
    const { waiting } = store.getState()
    if (waiting.has(run) === isWaiting || (isWaiting && run.signal.aborted)) return
    const others = [...waiting].filter((one) => one !== run)
    store.setState({ waiting: new Set(isWaiting ? [...others, run] : others) })
  }

  function startWorking(): Working | undefined {
    const run = new AbortController()
    if (!scope.register(roomId, run)) return undefined
    store.setState({ running: true, stopping: false })
    const agent = brainAgent(t)
    const activity = messenger
      .sendAgentText(roomId, `${agent.name}: ${t('aiPlatform.chat.progress.working')}`, agent, {
        activity: 'thinking',
      })
      .catch(() => {
        setWaiting(run, true) // nothing else can tell of it then
        return undefined
      })
    void activity.then((id) => id && scope.bind(roomId, run, { activityMessageId: id }))
    return { run, startedAt: performance.now(), activity, reading: read() }
  }

  function read(): Reading {
    const history = messenger.loadAllConversationMessages(roomId).catch(() => {
      throw new AgentsOutOfReachError(t('aiRoom.errorHint'))
    })
    history.catch(() => {}) // whoever waits for it says so
    return {
      agents: listAgents().catch(() => []),
      connection: providerConnectionId().catch(() => undefined),
      history,
    }
  }

  async function stopWorking({ run, startedAt, activity }: Working) {
    const message = await activity
    setWaiting(run, false)
    if (message && !run.signal.aborted) {
      await new Promise((resolve) => setTimeout(resolve, startedAt + SHORTEST_MS - performance.now()))
    }
    scope.release(roomId, run)
    store.setState({ running: scope.has(roomId), stopping: false })
    if (message && scope.current()) await messenger.deleteMessages(roomId, [message]).catch(() => {})
  }

  async function ask({ run, reading }: Working, { sent, sentId, options, voice }: Asked) {
    const [file] = sent.files
    const audio = await (voice ?? (file?.kind === 'audio' ? readVoice(file) : undefined))
    const silent = file?.kind === 'document' ? 'documents.analyzePrompt' : 'chat.analyzeImagePrompt'
    const prompt = sent.text.trim() || (audio ? VOICE : t(silent))
    const history = await reading.history
    const [{ images, selected, currentId }, documents, listings, connection] = await Promise.all([
      carried.readImages(sent, sentId, history),
      carried.readDocuments(sent, sentId),
      reading.agents,
      reading.connection,
    ])
    const people = { userId: place.userId, userName: userName(), members: conversation()?.members ?? [] }
    const { replyTo } = sent
    const messages = history.filter(({ id }) => id !== sentId)
    const context: AssistantContextItem[] = [
      ...buildAssistantContext(messages, people),
      {
        role: 'user',
        sender: people.userName,
        text: prompt,
        ...(replyTo && { replyToId: replyTo.id, replyTarget: replyTargetOf(replyTo, people) }),
      },
    ]
    const requestedAgentId = mentionedAgentTemplate(prompt, listings)
    const videos = history.filter(({ kind }) => kind === 'video').slice(-VIDEOS)
    const attachment = currentId ?? (file?.kind === 'video' ? sentId : undefined)
    const [image] = images
    let heard: Promise<unknown> | undefined
    const result = await brain.runAiAgents({
      conversationId: roomId,
      prompt,
      context,
      locale: place.locale(),
      appContext: appContextOf({
        room: conversation(),
        context,
        agents: listings,
        inputKind: audio ? 'audio' : documents.length ? 'document' : images.length ? 'image' : 'text',
        pendingAction: pendingAction(),
        role: brainAgent(t).name,
      }),
      ...(sentId && { requestKey: requestKeyOf(sentId) }),
      ...options,
      ...(audio && { audio }),
      ...(documents.length && { documents }),
      ...(requestedAgentId && { requestedAgentId }),
      ...(connection && { providerConnectionId: connection }),
      ...(image && { images, image: { data: image.data, mimeType: image.mimeType } }),
      ...((selected.length || replyTo?.kind === 'video') && {
        selectedAttachmentIds: [...selected, ...videos.flatMap(({ id }) => (id === replyTo?.id ? id : []))],
      }),
      ...(attachment && { currentAttachmentId: attachment }),
      signal: run.signal,
      onTaskSnapshot(snapshot) {
        setWaiting(run, false)
        if (sentId) unheard.forget(sentId)
        scope.bind(roomId, run, { durableTaskId: snapshot.runtime.taskId })
        if (snapshot.transcript) {
          heard ??= messenger.sendAgentText(roomId, heardIn(snapshot), answererOf(snapshot)).catch(() => {})
        }
        // the answer, which the board sets off, comes after what was heard
        if (heard) void heard.then(() => board.apply(snapshot))
        else board.apply(snapshot)
      },
    })
    await heard
    return result
  }

  const heardIn = ({ transcript }: AiRunResult) =>
    transcript ? `${t('aiRoom.voiceTranscriptLabel')}: «${transcript.trim()}»` : ''
  function answererOf({ agents, model }: AiRunResult): MessageAgent {
    const agent = agents[0]?.agent ?? brainAgent(t)
    return model ? { ...agent, model } : agent
  }

  async function post(result: AiRunResult) {
    const { image, finalAnswer, sources = [] } = result
    const { terminalAction, databaseAction, developerAction, socialAction } = result
    if (image?.sourceOperationId) {
      await brain.deliverBrainImage(roomId, { ...image, sourceOperationId: image.sourceOperationId })
      return
    }
    const isProposal = terminalAction || databaseAction || developerAction || socialAction
    if (isProposal || result.runtime?.version === '3' || !shouldPostBrainAnswer(result)) return
    const lines = sources.map(({ title, url }, at) => `${at + 1}. ${title} — ${url}`)
    const text = [
      heardIn(result),
      finalAnswer.trim(),
      lines.length ? `${t('aiRoom.sources')}:\n${lines.join('\n')}` : '',
    ]
    await messenger.sendAgentText(roomId, text.filter(Boolean).join('\n\n'), answererOf(result))
  }

  async function tellOf(error: unknown) {
    const text = errorText(error, t('aiRoom.errorHint'))
    const agent: MessageAgent = {
      id: 'ruvo-ai-error',
      name: t('aiRoom.finalAgentName'),
      role: t('aiRoom.orchestrator'),
      emoji: '⚠️',
      model: { kind: 'tool', provider: 'ruvo', id: 'runtime' },
    }
    const isDeaf = error instanceof AgentsDeafError
    if (isDeaf) {
      areDeaf = true
      const messages = messenger.store.getState().messages[roomId]
      if (messages?.some(({ agent: by, plaintext }) => by?.id === agent.id && plaintext === text)) return
    }
    try {
      await messenger.sendAgentText(roomId, text, agent)
    } catch {
      // the alert says it, too
    }
    if (place.current() && !isDeaf) showAlert(t('aiRoom.answerError'), text)
  }

  /** With its file as it lies on this computer: the one that was sent is let go by then. */
  async function askAgain(working: Working, asked: Asked & { sentId: string }) {
    const { sent, sentId } = asked
    if (!sent.files.length) return ask(working, asked)
    const { message, release } = await messenger.restoreConversationAttachment(roomId, sentId)
    try {
      return await ask(working, { ...asked, sent: { ...sent, files: [message.attachment!] } })
    } finally {
      release()
    }
  }

  /** While there is no way to the agents, the message often can't go either: they hear of it once it has gone. */
  async function askUntilHeard(working: Working, asked: Asked, isLate = false) {
    const { run } = working
    const { sentId } = asked
    if (!sentId) return ask(working, asked)
    for (let isAgain = isLate; ; isAgain = true) {
      try {
        return await (isAgain ? askAgain : ask)(working, { ...asked, sentId })
      } catch (error) {
        if (!(error instanceof AgentsOutOfReachError)) throw error
      }
      setWaiting(run, true)
      await pause(AGAIN_MS, run.signal)
      if (!(await untilSent(messenger, roomId, sentId, run.signal))) throw new AiRunCancelledError()
      working.reading = read()
    }
  }

  /** The request may still wait for its first reply when its task was stopped already. */
  function endWithTask({ run }: Working, messageId: string) {
    const isStopped = ({ requestKey, runtime }: AiRunResult) =>
      requestKey === requestKeyOf(messageId) && runtime?.status === 'cancelled'
    return board.store.subscribe(({ snapshots }) => snapshots.some(isStopped) && run.abort())
  }

  async function work(working: Working, asked: Asked, isLate?: boolean) {
    const { sent, sentId, options } = asked
    const stopListening = sentId && endWithTask(working, sentId)
    const question = options?.questionAnswer
    const card =
      question &&
      board.store.getState().questions.find(({ questionId }) => questionId === question.questionId)
    try {
      const result = await askUntilHeard(working, asked, isLate)
      if (!scope.current()) return
      if (question) {
        if (card) board.consume(card)
        await messenger.sendText(roomId, sent.text).catch(() => {})
      }
      board.apply(result, true)
      await post(result)
    } catch (error) {
      if (isAiRunCancelled(error) || !scope.current()) return
      if (!question) return await tellOf(error)
      if (!(error instanceof BrainQuestionChangedError)) {
        return showAlert(t('aiRoom.answerError'), errorText(error, t('aiRoom.errorHint')))
      }
      if (card) board.consume(card)
      const { runtimeTaskId: taskId } = options
      const read = { conversationId: roomId, locale: place.locale(), taskId }
      await brain.tasks.inspectLegacyBrainTask(read).then(board.apply, () => {})
    } finally {
      if (stopListening) stopListening()
      // after a change of the account, the message is still to be told of
      if (sentId && scope.current()) unheard.forget(sentId)
      await stopWorking(working)
    }
  }

  function isForAgents({ text, files: [file] }: Sent) {
    const isAsked = text.trim() || (file && TAKEN.includes(file.kind))
    return isAsked && !mentionsOtherMember(text, conversation()?.members ?? [], place.userId)
  }

  function startAbout(messageId: string | undefined, working = startWorking()) {
    if (!working || !messageId) return working
    scope.bind(roomId, working.run, { messageId })
    return working
  }

  /** The service may have the request already, or be about to: nobody would want its answer. */
  async function cancelEarly(messageId: string) {
    const request = {
      conversationId: roomId,
      locale: place.locale(),
      requestKey: requestKeyOf(messageId),
    }
    for (const afterMs of CANCELLED_AFTER_MS) {
      await new Promise((resolve) => setTimeout(resolve, afterMs))
      const reply = scope.current() && (await brain.tasks.cancelRequest(request).catch(() => null))
      if (reply) return board.apply(reply)
    }
  }

  return {
    store,

    /**
     * Before a message goes: who waits for agents sees at once that they are at work. Gives what to do once it has
     * gone, or has failed; nothing when the message is none for them.
     */
    begin(sent: Sent) {
      const [file] = sent.files
      if (!isForAgents(sent) || (areDeaf && file?.kind === 'audio')) return undefined
      let working = file ? undefined : startWorking()
      // a recording is let go as soon as it is sent
      const voice = file?.kind === 'audio' ? readVoice(file) : undefined
      voice?.catch(() => {}) // told of once it was sent
      const start = (messageId?: string) => {
        working = startAbout(messageId, working)
        if (working) void work(working, { sent, sentId: messageId, voice })
      }
      return {
        sent(messageId?: string) {
          if (messageId) unheard.keep([messageId])
          if (!voice || !messageId) return start(messageId)
          void untilSent(messenger, roomId, messageId).then((isThere) => {
            if (isThere) start(messageId)
            else unheard.forget(messageId)
          })
        },
        failed() {
          working?.run.abort()
          if (working) void stopWorking(working)
        },
      }
    },

    /** One that went before its agents could hear it. */
    hear({ id, plaintext, attachment, replyToId }: Message) {
      const messages = messenger.store.getState().messages[roomId]
      const sent = {
        text: plaintext || attachment?.caption || '',
        files: attachment ? [attachment] : [],
        replyTo: messages?.find((message) => message.id === replyToId) ?? null,
      }
      if (!isForAgents(sent)) return unheard.forget(id)
      const working = startAbout(id)
      if (working) void work(working, { sent, sentId: id }, true)
    },

    /** A decision that is said in words: the request carries it. */
    async decide(text: string, options: RuntimeOptions) {
      const sent = { text, files: [], replyTo: null }
      if (!options.questionAnswer) await messenger.sendText(roomId, text)
      const working = startWorking()
      if (working) await work(working, { sent, options })
    },

    /** Says something to a task until it was heard, or nobody waits any more: by its number it counts once. */
    async untilHeard<Reply>(run: AbortController, say: () => Promise<Reply>): Promise<Reply> {
      try {
        for (;;) {
          try {
            return await say()
          } catch (error) {
            if (!(error instanceof AgentsOutOfReachError)) throw error
          }
          setWaiting(run, true)
          await pause(AGAIN_MS, run.signal)
        }
      } finally {
        setWaiting(run, false)
      }
    },

    /** Those without a way to the agents. */
    stopWaiting() {
      for (const run of store.getState().waiting) {
        run.abort()
        setWaiting(run, false) // what it still reads may take its time to fail
      }
    },

    /** Ends the newest request of this page, with the task that it has become. */
    async stop(cancel: (taskId: string) => Promise<unknown>, messageId: string) {
      const activity = scope.activity(roomId, messageId)
      if (!activity) return
      store.setState({ stopping: true })
      const { controller, durableTaskId, aboutId } = activity
      if (durableTaskId) await cancel(durableTaskId)
      controller.abort()
      if (!durableTaskId && aboutId) await cancelEarly(aboutId)
    },

    /** Agents may be faster than what they were told: their answer would stand above it. */
    async untilSent(taskId: string) {
      const messageId = messageIdOf(board.latest(taskId)?.requestKey)
      if (messageId) await untilSent(messenger, roomId, messageId)
    },
  }
}
