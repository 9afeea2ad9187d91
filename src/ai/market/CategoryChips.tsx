import { useEffect, useRef } from 'react'
import { useTranslation } from '../../i18n/index.ts'
import { moveWithArrows } from '../../ui/index.ts'
import { AppChip } from '../kit/index.ts'
import css from './CategoryChips.module.css'
import { categories, type Category } from './selection.ts'

type Props = { value: Category; onChange: (category: Category) => void }

export function CategoryChips({ value, onChange }: Props) {
  const { t } = useTranslation()
  const row = useRef<HTMLDivElement>(null)

  // Many a mouse turns its wheel up and down only.
  useEffect(() => {
    const chips = row.current!
    const turn = (event: WheelEvent) => {
      if (event.deltaX || event.shiftKey || event.ctrlKey) return
      const before = chips.scrollLeft
      chips.scrollLeft += event.deltaY
      if (chips.scrollLeft !== before) event.preventDefault()
    }
    chips.addEventListener('wheel', turn, { passive: false })
    return () => chips.removeEventListener('wheel', turn)
  }, [])

  return (
    <div ref={row} role="group" className={css.row} onKeyDown={moveWithArrows}>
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
