import { shieldCheckmarkOutline, trashOutline } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { errorText } from '../../../ui/errorText.ts'
import { IconButton, useAppAlert } from '../../../ui/index.ts'
import { useAi } from '../../AiProvider.tsx'
import type { ProviderConnection } from '../../data/index.ts'
import { ActionRow, ReadAgainRow, type Reading, RowsCard, SectionTitle } from '../../kit/index.ts'
import css from './SavedProviders.module.css'

export function SavedProviders({ saved }: { saved: Reading<ProviderConnection[]> }) {
  const { t } = useTranslation()
  const { platform } = useAi()
  const { showAlert } = useAppAlert()
  const { value: connections = [], failed, again } = saved
  const danger = { tone: 'danger' } as const

  const remove = (connectionId: string) =>
    platform.deleteProviderConnection(connectionId).then(again, (error: unknown) => {
      const message = errorText(error, t('aiPlatform.models.providerErrors.generic'))
      showAlert(t('aiPlatform.models.providerError'), message, undefined, danger)
    })
  const ask = ({ id, displayName: name }: ProviderConnection) =>
    showAlert(
      t('aiPlatform.models.providerDeleteTitle'),
      t('aiPlatform.models.providerDeleteHint', { name }),
      [
        { text: t('aiPlatform.cancel'), style: 'cancel' },
        { text: t('aiPlatform.models.providerDelete'), style: 'destructive', onPress: () => void remove(id) },
      ],
      danger,
    )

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
