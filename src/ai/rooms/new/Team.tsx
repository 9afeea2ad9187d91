/*
 * Two presentational parts for the page that makes a new room: a pressable card that leads on to
 * the guided way, and a fixed list of what agents can do. Neither holds state; the card leaves it
 * to its parent where a press goes.
 */
import {
  checkmarkCircle,
  chevronForward,
  globeOutline,
  peopleCircleOutline,
  sparkles,
  sparklesOutline,
} from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { HapticPressable, Icon } from '../../../ui/index.ts'
import css from './Team.module.css'

/** Leads on to where a task is described and its team proposed. */
export function TeamCard({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation()
  return (
    <HapticPressable className={css.team} onPress={onPress}>
      <span className={css.tile}>
        <Icon icon={sparkles} size={24} />
      </span>
      <span className={css.words}>
        <span className={css.badge}>{t('aiRoom.autoBadge')}</span>
        <b>{t('aiRoom.heroTitle')}</b>
        <small>{t('aiRoom.heroHint')}</small>
      </span>
      <Icon icon={chevronForward} size={18} className={css.arrow} />
    </HapticPressable>
  )
}

/**
 * Holds translation keys, not texts, so the list follows the language at each render. `as const`
 * keeps the keys as literal types instead of widening them to string. Titles also serve as React
 * keys and have to differ.
 */
const abilities = [
  { icon: peopleCircleOutline, title: 'aiRoom.autoTeam', hint: 'aiRoom.autoTeamHint' },
  { icon: globeOutline, title: 'aiRoom.webSearch', hint: 'aiRoom.webSearchHint' },
  { icon: sparklesOutline, title: 'aiRoom.contentTasks', hint: 'aiRoom.contentTasksHint' },
] as const

/**
 * The check marks are fixed decoration: they don't reflect any setting of the room.
 */
export function TeamAbilities() {
  const { t } = useTranslation()
  return (
    <section>
      <h2 className={css.caption}>{t('aiRoom.capabilities')}</h2>
      <ul className={css.abilities}>
        {abilities.map(({ icon, title, hint }) => (
          <li key={title}>
            <Icon icon={icon} size={22} className={css.sign} />
            <div>
              <b>{t(title)}</b>
              <p>{t(hint)}</p>
            </div>
            <Icon icon={checkmarkCircle} size={20} className={css.check} />
          </li>
        ))}
      </ul>
    </section>
  )
}
