/*
 * Draws one alert as a card, with icon and class picked by the tone that alertTone finds. It keeps
 * no state of its own: a press hands the button's object to the caller, which closes the alert and
 * runs the action. Number and styles of the buttons settle layout, looks and focus.
 */
import { alertCircle, checkmarkCircle, informationCircle, warning } from 'ionicons/icons'
import { useTranslation } from '../../i18n/index.ts'
import { Button } from '../controls/Button.tsx'
import { Icon } from '../Icon.tsx'
import css from './AlertCard.module.css'
import type { AlertButton, QueuedAlert } from './alertQueue.ts'
import { alertTone } from './alertTone.ts'

const icons = { success: checkmarkCircle, warning, danger: alertCircle, info: informationCircle }

type Props = { alert: QueuedAlert; onPress: (button: AlertButton) => void }

export function AlertCard({ alert, onPress }: Props) {
  const { t } = useTranslation()
  const tone = alertTone(alert)
  // An absent or empty list becomes one unstyled button without an action, which reads as the
  // translated "close".
  const buttons: AlertButton[] = alert.buttons?.length ? alert.buttons : [{}]
  // Of several ways none is the main one.
  const ordinary = buttons.filter(({ style }) => !style).length > 1 ? css.choice : css.ordinary
  // Enter takes the way that loses nothing.
  const safe = buttons.findLastIndex((button) => button.style !== 'destructive')

  // For [cancel, destructive] `safe` is 0; with destructive buttons alone it is -1, and Math.max
  // moves the focus mark to the first.
  return (
    <div className={css.ground}>
      <section className={`${css.card} ${css[tone]}`}>
        <span className={css.tile}>
          <Icon icon={icons[tone]} size={28} />
        </span>
        <h2 className={css.title}>{alert.title}</h2>
        {alert.message && <p className={css.message}>{alert.message}</p>}
        <div className={buttons.length > 2 ? css.column : css.row}>
          {buttons.map((button, index) => (
            <Button
              key={index}
              look={looks[button.style ?? 'ordinary']}
              className={button.style === 'cancel' ? css.cancel : button.style ? undefined : ordinary}
              data-autofocus={index === Math.max(0, safe) || undefined}
              onPress={() => onPress(button)}
            >
              {button.text ?? t('common.close')}
            </Button>
          ))}
        </div>
      </section>
    </div>
  )
}

/**
 * Read only while rendering, so it may stand below the component that uses it.
 */
const looks = { cancel: 'muted', destructive: 'destroy', ordinary: 'primary' } as const
