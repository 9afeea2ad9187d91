import { chevronBack } from 'ionicons/icons'
import { useEffect, useRef, type KeyboardEvent, type ReactNode } from 'react'
import { useTranslation } from '../../i18n/index.ts'
import { IconButton, useWideWindow } from '../../ui/index.ts'
import { useRouter } from '../navigation/index.ts'
import css from './Page.module.css'

type Props = {
  title: string
  /** Where the way back leads, when it is worth a word. */
  backLabel?: string
  /** A button at the right end of the bar. */
  action?: ReactNode
  /** In a wide window the shell knows the scroller by it. */
  scrollId?: string
  children: ReactNode
}

/** A screen of its own above the chats: one column, and a bar with the way back. */
export function Page({ title, backLabel, action, scrollId, children }: Props) {
  const { t } = useTranslation()
  const router = useRouter()
  const wide = useWideWindow()
  const page = useRef<HTMLDivElement>(null)
  const isNew = useRef(true)

  // Keys reach a new page at once: they scroll it, and a screen reader says where one is.
  useEffect(() => {
    if (isNew.current && !page.current!.contains(document.activeElement)) page.current!.focus()
    isNew.current = false
  }, [])

  function press({ key, nativeEvent }: KeyboardEvent) {
    if (key !== 'Escape' || nativeEvent.isComposing) return
    const hasText = page.current!.querySelector('input:not(:placeholder-shown)')
    if (!hasText) router.back() // a slip of the finger throws nothing away
  }

  return (
    <div
      ref={page}
      role="region"
      aria-label={title}
      tabIndex={-1}
      className={css.page}
      id={wide ? scrollId : undefined}
      onKeyDown={press}
    >
      <header className={css.bar}>
        <IconButton icon={chevronBack} label={backLabel ?? t('common.back')} onPress={router.back} />
        <h1>{title}</h1>
        <div className={css.action}>{action}</div>
      </header>
      {children}
    </div>
  )
}
