import { useState } from 'react'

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
  const isOpen = !!state.call && state.phase !== 'idle'
  // A card that leaves lets go of the keys at once, and fades with what it said last.
  const isWhole = isOpen && !state.minimized && !isLeaving
  const [shown, setShown] = useState(state)
  if (isWhole && shown !== state) setShown(state)

  return (
    <>
      {isOpen && state.minimized && (
        <MinimizedCallPanel
          name={callTitle(state, t)}
          status={callStatus(state, t)}
          incoming={state.phase === 'incoming'}
          onRestore={state.restoreCall}
          acceptCall={state.acceptCall}
          declineCall={state.declineCall}
          hangUp={state.hangUp}
        />
      )}
      <Modal visible={isWhole} label={callTitle(shown, t)} onRequestClose={toChat}>
        <CallCard state={shown} isLeaving={!isWhole} toChat={toChat} />
      </Modal>
    </>
  )
}
