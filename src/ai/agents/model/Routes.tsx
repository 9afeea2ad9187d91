/*
 * Shows, read-only, which model takes which kind of task in routing mode. The pairs are fixed when
 * the settings are created, so nothing here depends on the store.
 */
import { useTranslation } from '../../../i18n/index.ts'
import { SectionTitle, SurfaceCard } from '../../kit/index.ts'
import css from './Routes.module.css'
import type { ModelSettings } from './settings.ts'

/**
 * The task type is the React key and must be unique within the routes. The "-latest" ending is
 * dropped for display only; the saved routes keep the full id.
 */
export function Routes({ routes }: Pick<ModelSettings, 'routes'>) {
  const { t } = useTranslation()
  return (
    <>
      <SectionTitle>{t('aiPlatform.models.routes')}</SectionTitle>
      <SurfaceCard>
        <dl className={css.routes}>
          {routes.map(({ taskType, modelId }) => (
            <div key={taskType}>
              <dt>{t(`aiPlatform.models.tasks.${taskType}`)}</dt>
              <dd>{modelId.replace('-latest', '')}</dd>
            </div>
          ))}
        </dl>
      </SurfaceCard>
    </>
  )
}
