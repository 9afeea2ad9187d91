/*
 * Lets a person choose one of their saved provider connections, under a note about how keys are
 * kept. The choice itself belongs to the parent, which passes the value and hears of changes. What
 * the parent puts in as children stays below in each case, so the way to another connection is
 * there even when none can be shown.
 */
import { lockClosed } from 'ionicons/icons'
import type { ReactNode } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import type { ProviderConnection } from '../../data/index.ts'
import { ChoiceCards, ListStillReading, NoteCard, Stack } from '../../kit/index.ts'
import css from './ConnectionChoice.module.css'

type Props = {
  /** Null as long as they aren't known. */
  connections: readonly ProviderConnection[] | null
  /** Another try, once they couldn't be read. */
  again: (() => void) | undefined
  /**
   * Id of the chosen connection, in the same terms as the option ids below.
   */
  value: string
  onChange: (connectionId: string) => void
  /** The way to another one. */
  children: ReactNode
}

/**
 * Null and an empty list differ: null shows the reading state with its retry, an empty list says
 * that there are no providers.
 */
export function ConnectionChoice({ connections, again, value, onChange, children }: Props) {
  const { t } = useTranslation()
  return (
    <Stack>
      <NoteCard accent icon={lockClosed} title={t('aiPlatform.models.vaultTitle')}>
        {t('aiPlatform.models.vaultHint')}
      </NoteCard>
      {!connections ? (
        <ListStillReading again={again} />
      ) : connections.length ? (
        <ChoiceCards
          label={t('aiPlatform.models.savedProviders')}
          value={value}
          onChange={onChange}
          options={connections.map(({ id, displayName, modelId }) => ({
            id,
            title: displayName,
            hint: modelId,
          }))}
        />
      ) : (
        <p className={css.nothing}>{t('aiPlatform.models.noProviders')}</p>
      )}
      {children}
    </Stack>
  )
}
