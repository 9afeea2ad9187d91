/*
 * The first step of the wizard: name, description and category. It keeps no state of its own; the
 * fields show the draft from the store, and typing writes back to it at once through edit.
 */
import { useTranslation } from '../../../../i18n/index.ts'
import { AppChip, Chips, localizedCategory, PlatformField, SectionTitle } from '../../../kit/index.ts'
import { AGENT_CATEGORY_OPTIONS } from '../../../data/index.ts'
import type { StepProps } from './step.ts'

/**
 * Name and description must hold more than spaces before the step counts as done. The category
 * needs no such check, as a new draft already has one. A change here also voids an earlier check,
 * even if it is undone by hand.
 */
export function AgentBasicsStep({ maker: { edit }, state: { draft } }: StepProps) {
  const { t } = useTranslation()
  return (
    <>
      <PlatformField
        autoFocus
        label={t('aiPlatform.agentCreate.name')}
        placeholder={t('aiPlatform.agentCreate.namePlaceholder')}
        value={draft.name}
        onChangeText={(name) => edit({ name })}
      />
      <PlatformField
        multiline
        label={t('aiPlatform.agentCreate.description')}
        value={draft.description}
        onChangeText={(description) => edit({ description })}
      />
      <SectionTitle>{t('aiPlatform.agentCreate.category')}</SectionTitle>
      <Chips>
        {AGENT_CATEGORY_OPTIONS.map((category) => (
          <AppChip
            key={category}
            label={localizedCategory(t, category)}
            active={draft.category === category}
            onPress={() => edit({ category })}
          />
        ))}
      </Chips>
    </>
  )
}
