/*
 * Chooses how the agent gets its model, and for the custom mode which of one's own connections it
 * uses. The connections are read into the maker's store, not kept here, and reading them may also
 * change the draft's strategy. Choices are turned into strategies by strategyFor and endpoint,
 * then written with edit.
 */
import { keyOutline, radioButtonOnOutline, serverOutline, sparkles } from 'ionicons/icons'
import { useTranslation } from '../../../../i18n/index.ts'
import { useRouter } from '../../../../page/navigation/index.ts'
import { ChoiceCards, PrimaryButton, SurfaceCard, useReading } from '../../../kit/index.ts'
import { ConnectionChoice } from '../../providers/ConnectionChoice.tsx'
import { endpoint, strategyFor, WIZARD_MODEL_MODES } from '../draft.ts'
import css from './steps.module.css'
import type { StepProps } from './step.ts'

const icons = {
  auto: sparkles,
  fixed: radioButtonOnOutline,
  dynamic: serverOutline,
  custom: serverOutline,
}

export function AgentModelStep({ maker, state: { draft, connections } }: StepProps) {
  const { t } = useTranslation()
  const { modelStrategy } = draft
  // The list itself arrives through the store, so just the failure and the retry are taken from
  // here. If custom is chosen while connections is still null, the strategy starts with empty ids;
  // once the list arrives, readConnections looks at the draft of that moment and fills in the
  // first connection.
  const { failed, again } = useReading(maker.readConnections, modelStrategy.mode)

  // The retry is passed on after a failure and is undefined otherwise. An id that isn't in the
  // list gives a strategy with empty ids, which keeps the step undone.
  return (
    <>
      <ChoiceCards
        label={t('aiPlatform.agentCreate.steps.3.title')}
        value={modelStrategy.mode}
        onChange={(mode) => maker.edit({ modelStrategy: strategyFor(mode, connections) })}
        options={WIZARD_MODEL_MODES.map((id) => ({
          id,
          icon: icons[id],
          title: t(`aiPlatform.models.${id}`),
          hint: t(`aiPlatform.models.${id}Hint`),
        }))}
      />
      <div className={css.after}>
        {modelStrategy.mode === 'custom' ? (
          <ConnectionChoice
            connections={connections}
            again={failed ? again : undefined}
            value={modelStrategy.providerConnectionId}
            onChange={(id) =>
              maker.edit({ modelStrategy: endpoint(connections?.find((connection) => connection.id === id)) })
            }
          >
            <AddKeyButton agentId={draft.id} />
          </ConnectionChoice>
        ) : (
          <SurfaceCard>
            <p className={css.note}>{t('aiPlatform.models.platformKeysHint')}</p>
          </SurfaceCard>
        )}
      </div>
    </>
  )
}

/**
 * Used by the check step too. The id is the draft's, which next() has saved under that id before
 * either step is reached.
 */
export function AddKeyButton({ agentId }: { agentId: string }) {
  const { t } = useTranslation()
  const router = useRouter()
  return (
    <PrimaryButton
      secondary
      icon={keyOutline}
      label={t('aiPlatform.models.addProviderFromWizard')}
      onPress={() => router.push('/agents/[agentId]/provider', { agentId })}
    />
  )
}
