import { useId, useMemo, useRef, type CSSProperties, type ReactNode } from 'react'
import { usePageKeys } from '../../../page/layout/usePageKeys.ts'
import css from './PlatformScreen.module.css'
import { ScreenFrame } from './screen.ts'

type Props = {
  children: ReactNode
  /** False: the screen scrolls what it has to by itself. */
  scroll?: boolean
  contentStyle?: CSSProperties
}

/** The page of every AI screen: one column in the middle of the window. */
export function PlatformScreen({ children, scroll = true, contentStyle }: Props) {
  const titleId = useId()
  const back = useRef<() => void>(undefined)
  const keys = usePageKeys(() => back.current?.())
  const frame = useMemo(
    () => ({ titleId, leadsBack: (goBack: () => void) => void (back.current = goBack) }),
    [titleId],
  )

  return (
    <ScreenFrame value={frame}>
      <div {...keys} aria-labelledby={titleId} className={scroll ? css.scrolling : css.still}>
        <div className={css.column} style={contentStyle}>
          {children}
        </div>
      </div>
    </ScreenFrame>
  )
}

type ContentProps = {
  children: ReactNode
  /** What is still being read has its place above the rest: all of it waits a moment, so that nothing jumps. */
  expecting?: boolean
}

/** What stands below a header, with the sides that all cards and buttons keep. */
export const PlatformContent = ({ children, expecting = false }: ContentProps) => (
  <div className={expecting ? css.expecting : css.content}>{children}</div>
)
