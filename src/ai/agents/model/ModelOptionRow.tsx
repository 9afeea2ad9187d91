/*
 * Draws one model as a radio button with its brand, description, a few abilities and, if it can't
 * be used, the reason. Whether it can be pressed depends on available alone; the finer status only
 * picks the words and the spinner.
 */
import { checkmarkCircle, ellipseOutline, timeOutline } from 'ionicons/icons'
import { type TextKey, useTranslation } from '../../../i18n/index.ts'
import { HapticPressable, Icon, Spinner } from '../../../ui/index.ts'
import type { LlmModel } from '../../data/index.ts'
import { localizedModelDescription, ModelBrandChip } from '../../kit/index.ts'
import css from './ModelOptionRow.module.css'

/**
 * Abilities beyond the first three are left out of the row, in the order the model lists them.
 */
const SHOWN_CAPABILITIES = 3

type Props = { model: LlmModel; selected: boolean; onPress: () => void }

export function ModelOptionRow({ model, selected, onPress }: Props) {
  const { t } = useTranslation()
  const { id, providerId, name, description, capabilities, available } = model
  // A model without a status of its own gets one from available, so the code below can rely on
  // having one.
  const status = model.availabilityStatus ?? (available ? 'verified' : 'unavailable')
  // A stored choice may have become unavailable. Such a row is not shown as checked, even though
  // its id is still the selected one.
  const isChosen = selected && available
  // For example, a selected but unavailable model gets the clock and not the check mark. With the
  // status checking, a spinner takes the place of any mark.
  const mark = isChosen ? checkmarkCircle : available ? ellipseOutline : timeOutline

  return (
    <HapticPressable
      role="radio"
      aria-checked={isChosen}
      disabled={!available}
      className={css.row}
      onPress={onPress}
    >
      <span className={css.words}>
        <ModelBrandChip providerId={providerId} modelName={name} />
        <small>{localizedModelDescription(t, id, description)}</small>
        {!available && <small>{whyNot(status)}</small>}
        <span className={css.abilities}>
          {capabilities.slice(0, SHOWN_CAPABILITIES).map((ability) => (
            <i key={ability}>
              {t(`aiPlatform.modelCapabilities.${ability}` as TextKey, { defaultValue: ability })}
            </i>
          ))}
        </span>
      </span>
      {status === 'checking' ? <Spinner /> : <Icon icon={mark} size={22} className={css.mark} />}
    </HapticPressable>
  )
}

/**
 * Called only for unavailable models. Whatever is neither checking nor pending gets the general
 * sentence, so a new status needs no case here to show something.
 */
function whyNot(status: LlmModel['availabilityStatus']) {
  if (status === 'checking') return 'Проверяется совместимость модели…'
  if (status === 'pending') return 'Модель станет доступна после проверки совместимости.'
  return 'Модель сейчас недоступна.'
}
