/*
 * Shows the creator's agents in the studio, below a button that leads to making a new one. The
 * list comes with the studio object the dashboard has read, so there is no loading state here. The
 * rows only inform: they are given no press handler.
 */
import { add, documentTextOutline, sparklesOutline } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import {
  ActionRow,
  AgentFace,
  localizedCategory,
  PrimaryButton,
  RowsCard,
  SectionTitle,
} from '../../kit/index.ts'
import type { StudioProps } from './figures.ts'
import css from './StudioAgents.module.css'

export function StudioAgents({ studio: { drafts } }: StudioProps) {
  const { t } = useTranslation()
  const router = useRouter()
  // An agent may still have an empty name and is then titled as untitled. Despite the name drafts,
  // the list can hold published agents too; their badge has the success tone, any other status the
  // primary one. An empty list puts a hint row into the same card.
  return (
    <>
      <div className={css.create}>
        <PrimaryButton
          icon={add}
          label={t('aiPlatform.agents.create')}
          onPress={() => router.push('/agents/create')}
        />
      </div>
      <SectionTitle>{t('aiPlatform.creator.myAgents')}</SectionTitle>
      <RowsCard>
        {drafts.map(({ id, name, avatar, category, status }) => (
          <ActionRow
            key={id}
            icon={sparklesOutline}
            leading={<AgentFace id={id} avatar={avatar} size={42} />}
            title={name || t('aiPlatform.agents.untitled')}
            subtitle={localizedCategory(t, category)}
            badge={t(`aiPlatform.creator.status.${status}`)}
            tone={status === 'published' ? 'success' : 'primary'}
          />
        ))}
        {!drafts.length && (
          <ActionRow
            icon={documentTextOutline}
            title={t('aiPlatform.creator.noDrafts')}
            subtitle={t('aiPlatform.creator.noDraftsHint')}
          />
        )}
      </RowsCard>
    </>
  )
}
