// What an AI room adds to an open chat. Other chats have none of it: its code is fetched for the first such room.
import type { ComponentType } from 'react'
import { createStore } from 'zustand/vanilla'
import type { LoadAi } from '../ai/AiProvider.tsx'
import type { AiRoomSurroundings, OpenAiRoom } from '../ai/chat/room/index.ts'
import type { Sent } from '../ai/chat/requests/requests.ts'
import { untilLoaded } from '../lib/work/untilLoaded.ts'
import type { MessageAgent } from '../messaging/index.ts'

export type AiRoom = ReturnType<typeof createAiRoom>

type Part = ComponentType<{ room: OpenAiRoom }>
type Opened = { room: OpenAiRoom; Cards: Part; Status: Part }
type Names = { AgentName: ComponentType<{ agent: MessageAgent; roomId: string }> }

/** Loaded with the first such room. The next ones have it from their first picture on, so that no message grows. */
let known: Names | null = null

/** By room: messages that went before this page knew of its agents. They wait for the chat to be open. */
const early = new Map<string, string[]>()
const MOST_EARLY = 10
/** What is older was meant for a group without agents. */
const EARLY_MS = 600_000

export function createAiRoom({ load, ...surroundings }: AiRoomSurroundings & { load: LoadAi | null }) {
  const store = createStore<{ opened: Opened | null; names: Names | null }>(() => ({
    opened: null,
    names: known,
  }))
  const { conversation, conversationId, userId, messenger } = surroundings
  const key = `${userId}:${conversationId}`
  let opening: Promise<OpenAiRoom | null> | undefined

  /** Null where there are no agents: in any other chat, and without a service. */
  function open() {
    if (!load || !conversation()?.aiRoom) return null
    const loaded = Promise.all([load(), untilLoaded(() => import('../ai/chat/room/index.ts'))])
    opening ??= loaded.then(([{ brain, platform }, { AgentName, openAiRoom, RoomCards, RoomStatus }]) => {
      if (!brain) return null
      const room = openAiRoom({ ...surroundings, brain, data: platform })
      known = { AgentName }
      store.setState({ opened: { room, Cards: RoomCards, Status: RoomStatus }, names: known })
      room.addUnheard(takeEarly())
      return room
    })
    return opening
  }

  function takeEarly() {
    const ids = early.get(key) ?? []
    early.delete(key)
    const isYoung = (id: string) => {
      const message = messenger.store.getState().messages[conversationId]?.find((one) => one.id === id)
      return !!message && Date.now() - Date.parse(message.createdAt) < EARLY_MS
    }
    return ids.filter(isYoung)
  }

  /** Any group may turn out to be a room with agents: the page hears of both one after the other. */
  const asGroup = {
    sent(messageId?: string) {
      if (!messageId) return
      early.set(key, [...(early.get(key) ?? []), messageId].slice(-MOST_EARLY))
      void open()?.then((room) => room?.addUnheard(takeEarly()))
    },
    failed() {},
  }

  return {
    store,

    /** Called before a message goes; gives what is to be called when it has gone, or could not. */
    begin(sent: Sent) {
      const begun = open()?.then((room) => room?.begin(sent))
      if (!begun) return load && conversation()?.type !== 'direct' ? asGroup : undefined
      return {
        sent: (messageId?: string) => void begun.then((request) => request?.sent(messageId)),
        failed: () => void begun.then((request) => request?.failed()),
      }
    },

    /** The chat comes on the screen; the answer takes it off again. */
    show(): () => void {
      let hide: (() => void) | undefined
      let isOver = false
      const begin = () =>
        void open()?.then((room) => {
          if (!isOver) hide ??= room?.show()
        })
      begin()
      // Chats may not be known yet.
      const stopWaiting = messenger.store.subscribe(() => hide || opening || begin())
      return () => {
        isOver = true
        stopWaiting()
        hide?.()
      }
    },
  }
}
