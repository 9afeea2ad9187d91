/*
 * Offers the categories as chips in the order of the `categories` list, with the one equal to
 * `value` active. It holds no choice of its own: a press goes to `onChange`, and the chips change
 * once the caller passes the new `value`.
 */
import { useTranslation } from '../../i18n/index.ts'
import { moveWithArrows, sidewaysWheel } from '../../ui/index.ts'
import { AppChip } from '../kit/index.ts'
import css from './CategoryChips.module.css'
import { categories, type Category } from './selection.ts'

type Props = { value: Category; onChange: (category: Category) => void }

export function CategoryChips({ value, onChange }: Props) {
  const { t } = useTranslation()

  return (
    <div ref={sidewaysWheel} role="group" className={css.row} onKeyDown={moveWithArrows}>
      {categories.map((category) => (
        <AppChip
          key={category}
          label={t(`aiPlatform.categories.${category}`)}
          active={category === value}
          onPress={() => onChange(category)}
        />
      ))}
    </div>
  )
}
