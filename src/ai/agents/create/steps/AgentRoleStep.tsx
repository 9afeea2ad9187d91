/*
 * Collects what the agent is told: its role, instructions, response style and limitations. Every
 * field is controlled by the draft, with no local copy, so each keystroke goes through edit and
 * comes back as the next value.
 */
import { sparkles } from 'ionicons/icons'
import { useTranslation } from '../../../../i18n/index.ts'
import { PlatformField, PrimaryButton } from '../../../kit/index.ts'
import css from './steps.module.css'
import type { StepProps } from './step.ts'

/**
 * Edit is taken off the maker and called on its own, so it must keep working without a receiver.
 */
export function AgentRoleStep({ maker: { edit }, state: { draft } }: StepProps) {
  const { t } = useTranslation()
  // Appends a translated passage after a blank line and keeps what was written. The outer trim
  // matters for empty instructions: "" would otherwise give two line breaks before the passage.
  const improve = () =>
    edit({
      instructions: `${draft.instructions.trim()}\n\n${t('aiPlatform.agentCreate.improvedText')}`.trim(),
    })
  return (
    <>
      <PlatformField
        autoFocus
        multiline
        label={t('aiPlatform.agentCreate.role')}
        value={draft.role}
        onChangeText={(role) => edit({ role })}
      />
      <PlatformField
        multiline
        label={t('aiPlatform.agentCreate.instructions')}
        value={draft.instructions}
        onChangeText={(instructions) => edit({ instructions })}
      />
      <div className={css.between}>
        <PrimaryButton
          secondary
          icon={sparkles}
          label={t('aiPlatform.agentCreate.improve')}
          onPress={improve}
        />
      </div>
      <PlatformField
        label={t('aiPlatform.agentCreate.style')}
        value={draft.responseStyle}
        onChangeText={(responseStyle) => edit({ responseStyle })}
      />
      <PlatformField
        multiline
        label={t('aiPlatform.agentCreate.limitations')}
        value={draft.limitations}
        onChangeText={(limitations) => edit({ limitations })}
      />
    </>
  )
}
