/*
 * Draws a call as a small floating panel with two or three buttons. The wide one returns to the
 * full call and is also the handle by which the panel is dragged; the others answer or end the
 * call. Presses go out through the callbacks in the props, while the position is kept by
 * createPanelDrag on the element itself, so moving the panel renders nothing.
 */
import { call as handset, moveOutline, shieldCheckmark } from 'ionicons/icons'
import { useEffect, useRef } from 'react'

import { useTranslation } from '../../../i18n/index.ts'
import { hapticConfirm, HapticPressable, hapticWarning, Icon } from '../../../ui/index.ts'
import type { CallActions } from '../../types.ts'
import css from './MinimizedCallPanel.module.css'
import { createPanelDrag } from './panelDrag.ts'

type Props = Pick<CallActions, 'acceptCall' | 'declineCall' | 'hangUp'> & {
  name: string
  status: string
  incoming: boolean
  onRestore: () => void
}

/** The call while somebody looks at other things: it floats over the screens and can be moved out of the way. */
export function MinimizedCallPanel(props: Props) {
  const { name, status, incoming, onRestore } = props
  const { t } = useTranslation()
  const panel = useRef<HTMLElement>(null)
  const region = useRef<HTMLButtonElement>(null)
  // Runs once, after the first commit has filled both refs, and hands React the function that
  // removes the listeners. The section gets no style prop, so a later render leaves the translate
  // set by the drag alone.
  useEffect(() => createPanelDrag({ panel: panel.current!, region: region.current! }), [])

  return (
    <section ref={panel} className={css.panel} aria-label={name}>
      <HapticPressable
        ref={region}
        className={css.main}
        aria-label={t('call.returnToCall')}
        aria-description={t('call.movePanel')}
        onPress={onRestore}
      >
        <span className={css.icon}>
          <Icon icon={incoming ? handset : shieldCheckmark} size={22} />
        </span>
        <span className={css.words}>
          <b>{name}</b>
          <small>{status}</small>
        </span>
        <Icon icon={moveOutline} size={14} className={css.grip} />
      </HapticPressable>
      {incoming && (
        <HapticPressable
          className={css.accept}
          aria-label={t('call.accept')}
          hapticFeedback={false}
          onPress={() => {
            // The full call is opened without waiting for the answer to go through.
            hapticConfirm()
            onRestore()
            void props.acceptCall()
          }}
        >
          <Icon icon={handset} size={20} />
        </HapticPressable>
      )}
      <HapticPressable
        className={css.end}
        aria-label={t(incoming ? 'call.decline' : 'call.end')}
        hapticFeedback={false}
        onPress={() => {
          // While ringing this declines, later it hangs up; the label follows the same flag.
          hapticWarning()
          void (incoming ? props.declineCall() : props.hangUp())
        }}
      >
        <Icon icon={handset} size={20} />
      </HapticPressable>
    </section>
  )
}
