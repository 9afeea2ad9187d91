/*
 * Lists the models on offer as one radio group for the fixed mode. The settings decide which
 * belong here, and a press stores the id; the arrow keys are handled on the group, not in each
 * row.
 */
import { useTranslation } from '../../../i18n/index.ts'
import { moveWithArrows } from '../../../ui/index.ts'
import { SectionTitle, Stack } from '../../kit/index.ts'
import { ModelOptionRow } from './ModelOptionRow.tsx'
import type { ModelSettings, ModelSettingsState } from './settings.ts'

type Props = { settings: ModelSettings; state: ModelSettingsState }

/**
 * Offered reads the store without subscribing to it, so the list is renewed only when the parent
 * renders again with new state.
 */
export function Models({ settings, state }: Props) {
  const { t } = useTranslation()
  return (
    <>
      <SectionTitle>{t('aiPlatform.models.choose')}</SectionTitle>
      <div role="radiogroup" aria-label={t('aiPlatform.models.choose')} onKeyDown={moveWithArrows}>
        <Stack>
          {settings.offered().map((model) => (
            <ModelOptionRow
              key={model.id}
              model={model}
              selected={model.id === state.modelId}
              onPress={() => settings.chooseModel(model.id)}
            />
          ))}
        </Stack>
      </div>
    </>
  )
}
