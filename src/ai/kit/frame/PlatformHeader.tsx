/*
 * Draws the top of a screen and ties it to the `ScreenFrame` around it. The heading carries the
 * frame's `titleId`, by which PlatformScreen names the page, and the way back is handed to the
 * frame for its keys. Without a frame the header still works, only without these two ties.
 */
import { chevronBack } from 'ionicons/icons'
import { use, useEffect, type ReactNode } from 'react'
import { useRouter } from '../../../page/navigation/index.ts'
import { HapticPressable, Icon } from '../../../ui/index.ts'
import css from './PlatformHeader.module.css'
import { ScreenFrame } from './screen.ts'

type Props = {
  title: string
  /** The title stands in for one that is still being read. */
  expecting?: boolean
  subtitle?: string | undefined
  right?: ReactNode
  /** In place of the screen below. */
  onBack?: (() => void) | undefined
}

export function PlatformHeader({ title, expecting = false, subtitle, right, onBack }: Props) {
  const router = useRouter()
  const frame = use(ScreenFrame)
  const back = onBack ?? router.back
  // Runs again whenever `back` is another function, so that the keys don't call an outdated one.
  // Handing it over only writes a ref and draws nothing anew.
  useEffect(() => frame?.leadsBack(back), [frame, back])

  return (
    <header className={css.header}>
      <HapticPressable aria-label="Назад" className={css.back} onPress={back}>
        <Icon icon={chevronBack} size={25} />
      </HapticPressable>
      <div className={css.words}>
        <h1 id={frame?.titleId} className={expecting ? css.standIn : css.title}>
          {title}
        </h1>
        {subtitle && <p className={css.subtitle}>{subtitle}</p>}
      </div>
      <div className={css.right}>{right}</div>
    </header>
  )
}
