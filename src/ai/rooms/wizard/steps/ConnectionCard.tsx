/*
 * Shows one connection as a pressable card, with its name, purpose and state. It only reports a
 * press; the parent decides whether that opens the connection or something else. Name and purpose
 * are looked up by type in the translations, with the connection's own purpose as the fallback.
 */
import { addCircleOutline, checkmarkCircle } from 'ionicons/icons'
import type { TextKey, Translate } from '../../../../i18n/index.ts'
import { useTranslation } from '../../../../i18n/index.ts'
import { HapticPressable, Icon } from '../../../../ui/index.ts'
import type { ProjectConnection } from '../../../data/index.ts'
import { connectionIcon, localizedConnectionName } from '../../../kit/index.ts'
import css from './ConnectionCard.module.css'

type Props = {
  connection: ProjectConnection
  /** False: whether it is connected isn't known yet. */
  isRead: boolean
  /**
   * Adds a label and a data attribute for styling; the order of the cards is settled by the
   * parent.
   */
  recommended: boolean
  onPress: () => void
}

export function ConnectionCard({ connection, isRead, recommended, onPress }: Props) {
  const { t } = useTranslation()
  const { type, status, purpose } = connection
  // Any other status counts as available. While `isRead` is false the status label is left out, so
  // that nothing is claimed too early.
  const isConnected = status === 'connected'
  return (
    <HapticPressable
      className={css.card}
      data-connected={isConnected || undefined}
      data-recommended={recommended || undefined}
      onPress={onPress}
    >
      <span className={css.tile}>
        <Icon icon={connectionIcon(type)} />
      </span>
      <span className={css.words}>
        <span className={css.line}>
          <b className={css.name}>{labelOf(t, connection)}</b>
          {recommended && <i className={css.recommended}>{t('aiPlatform.recommended')}</i>}
          {isRead && (
            <i className={isConnected ? css.connected : css.free}>
              {t(`aiPlatform.connections.status.${isConnected ? 'connected' : 'available'}`)}
            </i>
          )}
        </span>
        <small>
          {t(`aiPlatform.connections.catalog.${type}.purpose` as TextKey, { defaultValue: purpose })}
        </small>
      </span>
      <Icon icon={isConnected ? checkmarkCircle : addCircleOutline} size={22} className={css.mark} />
    </HapticPressable>
  )
}

/** A connected one says whose account it is. */
function labelOf(t: Translate, { type, name, status }: ProjectConnection) {
  // The stored name may carry the account after the first ` · `. For a connected `Calendar · team`
  // the separator is at 8, and `slice(11)` skips its three characters, so ` · team` is added to
  // the label. Without a separator `indexOf` gives -1 and the label stands alone.
  const label = localizedConnectionName(t, type, name)
  const at = name.indexOf(' · ')
  return status === 'connected' && at >= 0 ? `${label} · ${name.slice(at + 3).trim()}` : label
}
