// What an AI room adds to an open chat. Other chats have none of it: its code is fetched for the first such room.
import type { ComponentType } from 'react'
import { createStore } from 'zustand/vanilla'
import type { LoadAi } from '../ai/AiProvider.tsx'
import type { AiRoomSurroundings, OpenAiRoom } from '../ai/chat/room/index.ts'
import type { Sent } from '../ai/chat/requests/requests.ts'
import type { MessageAgent } from '../messaging/index.ts'

export type AiRoom = ReturnType<typeof createAiRoom>

type Part = ComponentType<{ room: OpenAiRoom }>
type Opened = {
  room: OpenAiRoom
  Cards: Part
  Status: Part
  AgentName: ComponentType<{ agent: MessageAgent; roomId: string }>
}

export function createAiRoom({ load, ...surroundings }: AiRoomSurroundings & { load: LoadAi | null }) {
  const store = createStore<{ opened: Opened | null }>(() => ({ opened: null }))
  const { conversation, messenger } = surroundings
  let opening: Promise<OpenAiRoom | null> | undefined

  /** Null where there are no agents: in any other chat, and without a service. */
  function open() {
    if (!load || !conversation()?.aiRoom) return null
    const loaded = Promise.all([load(), import('../ai/chat/room/index.ts')])
    opening ??= loaded.then(([{ brain, platform }, { AgentName, openAiRoom, RoomCards, RoomStatus }]) => {
      if (!brain) return null
      const room = openAiRoom({ ...surroundings, brain, data: platform })
      store.setState({ opened: { room, Cards: RoomCards, Status: RoomStatus, AgentName } })
      return room
    })
    return opening
  }

  return {
    store,

    /** Called before a message goes; gives what is to be called when it has gone, or could not. */
    begin(sent: Sent) {
      const begun = open()?.then((room) => room?.begin(sent))
      return (
        begun && {
          sent: (messageId?: string) => void begun.then((request) => request?.sent(messageId)),
          failed: () => void begun.then((request) => request?.failed()),
        }
      )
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
