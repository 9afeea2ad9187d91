// Sends messages of an open chat on to any other, or into the same one again.
import { createStore } from 'zustand/vanilla'

import type { Message, MessengerActions } from '../../../messaging/index.ts'
import { errorText } from '../../../ui/errorText.ts'
import { hapticConfirm } from '../../../ui/index.ts'
import type { Layers } from '../../layers.ts'

type State = {
  /** Waiting for a chat to go to, in the order in which they were written. */
  messages: readonly Message[]
  /** The chat that they are going to right now. */
  target: string | null
}

export type Forwarding = ReturnType<typeof createForwarding>

export function createForwarding({
  layers,
  messenger,
  playSendSound,
  forwarded,
  showAlert,
}: {
  layers: Layers
  messenger: Pick<MessengerActions, 'forwardMessages'>
  playSendSound: () => void
  forwarded: () => void
  showAlert: (title: string, message: string) => void
}) {
  const store = createStore<State>(() => ({ messages: [], target: null }))

  /** Not while they are on their way: some may have arrived already. */
  function close() {
    if (!store.getState().target) store.setState({ messages: [] })
  }
  layers.add('sheet', { isOpen: () => store.getState().messages.length > 0, close })

  return {
    store,
    close,

    ask(messages: readonly Message[]) {
      if (store.getState().target) return
      layers.makeWayFor('sheet')
      store.setState({ messages })
    },

    async forwardTo(target: string) {
      const { messages, target: busy } = store.getState()
      if (!messages.length || busy) return
      store.setState({ target })
      const sending = messenger.forwardMessages(target, messages)
      playSendSound()
      try {
        await sending
        hapticConfirm()
        store.setState({ messages: [] })
        forwarded()
      } catch (error) {
        showAlert('Не удалось переслать', errorText(error, 'Проверьте соединение'))
      } finally {
        store.setState({ target: null })
      }
    },
  }
}
