/*
 * Offers the person's own endpoints when the mode is custom, and a way to add another. The choice
 * goes straight into the settings, whose store supplies the list and the selected id. After an
 * endpoint has been added, a new read brings it into the list.
 */
import { add } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import { PrimaryButton, SectionTitle } from '../../kit/index.ts'
import { ConnectionChoice } from '../providers/ConnectionChoice.tsx'
import type { ModelSettings, ModelSettingsState } from './settings.ts'

type Props = {
  settings: ModelSettings
  state: ModelSettingsState
  agentId: string | undefined
  /**
   * Reads the settings again; the list can be null when the connections couldn't be read.
   */
  again: () => void
}

export function Connections({ settings, state, agentId, again }: Props) {
  const { t } = useTranslation()
  // The router is needed only for the button that leads away to the form for a new endpoint.
  const router = useRouter()
  return (
    <>
      <SectionTitle>{t('aiPlatform.models.customConnection')}</SectionTitle>
      <ConnectionChoice
        connections={state.connections}
        again={again}
        value={state.connectionId}
        onChange={settings.chooseConnection}
      >
        <PrimaryButton
          secondary
          icon={add}
          label={t('aiPlatform.models.addProvider')}
          // endpoints are the person's, not an agent's: a room's Brain has no agent to name
          onPress={() => router.push('/agents/[agentId]/provider', { agentId: agentId || 'brain' })}
        />
      </ConnectionChoice>
    </>
  )
}
