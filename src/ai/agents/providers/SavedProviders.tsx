/*
 * Lists the saved provider connections, each with a button that removes it after a question. The
 * reading belongs to the parent screen, which also adds new connections to it; this component
 * shows its value and asks for a fresh one after a removal. It keeps no copy of the list.
 */
import { shieldCheckmarkOutline, trashOutline } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { IconButton } from '../../../ui/index.ts'
import { useAi } from '../../AiProvider.tsx'
import type { ProviderConnection } from '../../data/index.ts'
import { ActionRow, ReadAgainRow, type Reading, RowsCard, SectionTitle, useAlerts } from '../../kit/index.ts'
import css from './SavedProviders.module.css'

export function SavedProviders({ saved }: { saved: Reading<ProviderConnection[]> }) {
  const { t } = useTranslation()
  const { platform } = useAi()
  const { askBefore, tellFailure } = useAlerts()
  // Before the first answer there is no value, and the empty default lets the code below treat
  // that like an empty list.
  const { value: connections = [], failed, again } = saved

  // The list is read again rather than shortened here, so it shows what the service really holds.
  // The failure handler is the second argument of then, not a catch, so it hears of a failed
  // deletion but not of an error thrown by again.
  const remove = (connectionId: string) =>
    platform
      .deleteProviderConnection(connectionId)
      .then(again, (error: unknown) =>
        tellFailure(
          t('aiPlatform.models.providerError'),
          error,
          t('aiPlatform.models.providerErrors.generic'),
        ),
      )
  const ask = ({ id, displayName: name }: ProviderConnection) =>
    askBefore(
      {
        title: t('aiPlatform.models.providerDeleteTitle'),
        message: t('aiPlatform.models.providerDeleteHint', { name }),
        action: t('aiPlatform.models.providerDelete'),
      },
      () => void remove(id),
    )

  // Nothing saved, or nothing read yet, leaves no heading behind. With a failure and no
  // connections the heading stays with a row to read again; connections already known stay listed
  // even if a later reading failed.
  if (!connections.length && !failed) return null
  return (
    <>
      <SectionTitle>{t('aiPlatform.models.savedProviders')}</SectionTitle>
      {connections.length ? (
        <RowsCard>
          {connections.map((connection) => (
            <ActionRow
              key={connection.id}
              icon={shieldCheckmarkOutline}
              tone="success"
              title={connection.displayName}
              subtitle={`${connection.modelId} · ${connection.baseUrl}`}
              badge={t('aiPlatform.models.vaultBadge')}
              trailing={
                <IconButton
                  icon={trashOutline}
                  label={t('aiPlatform.models.providerDelete')}
                  className={css.remove}
                  onPress={() => ask(connection)}
                />
              }
            />
          ))}
        </RowsCard>
      ) : (
        <ReadAgainRow onPress={again} />
      )}
    </>
  )
}
