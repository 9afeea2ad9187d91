import { chevronBack } from 'ionicons/icons'
import type { ReactNode } from 'react'
import { useTranslation } from '../../i18n/index.ts'
import { IconButton, useWideWindow } from '../../ui/index.ts'
import { useRouter } from '../navigation/index.ts'
import css from './Page.module.css'
import { usePageKeys } from './usePageKeys.ts'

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
  const keys = usePageKeys()

  return (
    <div {...keys} aria-label={title} className={css.page} id={wide ? scrollId : undefined}>
      <header className={css.bar}>
        <IconButton icon={chevronBack} label={backLabel ?? t('common.back')} onPress={router.back} />
        <h1>{title}</h1>
        <div className={css.action}>{action}</div>
      </header>
      {children}
    </div>
  )
}
