import { useTranslation } from '../../i18n/index.ts'
import { Modal } from '../../ui/index.ts'
import { useCall } from '../CallProvider.tsx'
import { CallCard } from './CallCard.tsx'
import { MinimizedCallPanel } from './panel/MinimizedCallPanel.tsx'
import { useWayToChat } from './useWayToChat.ts'
import { callStatus, callTitle } from './words.ts'

/** The present call, above every screen: the whole window, or a small panel while somebody looks at other things. */
export function CallOverlay() {
  const { t } = useTranslation()
  const state = useCall()
  const { isLeaving, toChat } = useWayToChat(state)
  if (!state.call || state.phase === 'idle') return null

  if (state.minimized)
    return (
      <MinimizedCallPanel
        name={callTitle(state, t)}
        status={callStatus(state, t)}
        incoming={state.phase === 'incoming'}
        onRestore={state.restoreCall}
        acceptCall={state.acceptCall}
        declineCall={state.declineCall}
        hangUp={state.hangUp}
      />
    )
  return (
    <Modal visible label={callTitle(state, t)} onRequestClose={toChat}>
      <CallCard state={state} isLeaving={isLeaving} toChat={toChat} />
    </Modal>
  )
}
