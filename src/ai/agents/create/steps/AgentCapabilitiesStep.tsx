/*
 * Lets the person pick what the agent can do, as chips that switch on and off. The picked keys are
 * the draft's own capabilities list, so nothing is kept here, and a note below explains that
 * services aren't tied to the agent.
 */
import { extensionPuzzleOutline } from 'ionicons/icons'
import { useTranslation } from '../../../../i18n/index.ts'
import { AppChip, capabilityLabel, Chips, SurfaceCard } from '../../../kit/index.ts'
import { AGENT_CAPABILITY_OPTIONS } from '../draft.ts'
import css from './steps.module.css'
import type { StepProps } from './step.ts'

export function AgentCapabilitiesStep({ maker: { edit }, state: { draft } }: StepProps) {
  const { t } = useTranslation()
  const { capabilities } = draft
  // Makes a new array and leaves the draft's own one alone. From ['research'], pressing
  // 'analytics' gives ['research', 'analytics'], and pressing 'research' then leaves
  // ['analytics']. A key that is picked again goes to the end. An empty list is allowed:
  // isStepDone asks nothing of this step.
  const toggle = (key: string) =>
    edit({
      capabilities: capabilities.includes(key)
        ? capabilities.filter((other) => other !== key)
        : [...capabilities, key],
    })
  return (
    <>
      <Chips>
        {AGENT_CAPABILITY_OPTIONS.map((key) => (
          <AppChip
            key={key}
            icon={extensionPuzzleOutline}
            label={capabilityLabel(key)}
            active={capabilities.includes(key)}
            onPress={() => toggle(key)}
          />
        ))}
      </Chips>
      <div className={css.after}>
        <SurfaceCard>
          <p className={css.note}>{t('aiPlatform.agentCreate.noCredentials')}</p>
          <p className={css.note}>
            Сервисы не закрепляются за агентом: совместимые REST, GraphQL, OpenAPI, MCP, webhook, database,
            browser session и custom connector обнаруживаются в текущей комнате.
          </p>
        </SurfaceCard>
      </div>
    </>
  )
}
