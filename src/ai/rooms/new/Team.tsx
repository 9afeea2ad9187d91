import { checkmarkCircle, globeOutline, peopleCircleOutline, sparkles, sparklesOutline } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { Icon } from '../../../ui/index.ts'
import { SurfaceCard } from '../../kit/index.ts'
import css from './Team.module.css'

export function TeamCard() {
  const { t } = useTranslation()
  return (
    <SurfaceCard accent>
      <div className={css.team}>
        <span className={css.tile}>
          <Icon icon={sparkles} size={24} />
        </span>
        <div>
          <span className={css.badge}>{t('aiRoom.autoBadge')}</span>
          <h2>{t('aiRoom.heroTitle')}</h2>
          <p>{t('aiRoom.heroHint')}</p>
        </div>
      </div>
    </SurfaceCard>
  )
}

const abilities = [
  { icon: peopleCircleOutline, title: 'aiRoom.autoTeam', hint: 'aiRoom.autoTeamHint' },
  { icon: globeOutline, title: 'aiRoom.webSearch', hint: 'aiRoom.webSearchHint' },
  { icon: sparklesOutline, title: 'aiRoom.contentTasks', hint: 'aiRoom.contentTasksHint' },
] as const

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
