import type { ReactNode } from 'react'
import { usePageKeys } from '../../page/layout/usePageKeys.ts'
import { useRouter } from '../../page/navigation/index.ts'
import { HapticPressable } from '../../ui/index.ts'
import css from './CloudPage.module.css'
import { SignedInOnly } from './SignedInOnly.tsx'

type Props = { title: string; children: ReactNode }

/** A screen of bots and channels: one column, with its name and the way back always in sight. */
export const CloudPage = (props: Props) => (
  <SignedInOnly>
    <Column {...props} />
  </SignedInOnly>
)

function Column({ title, children }: Props) {
  const router = useRouter()
  return (
    <div {...usePageKeys()} aria-label={title} className={css.page}>
      <header className={css.head}>
        <HapticPressable className={css.back} onPress={router.back}>
          ‹ Назад
        </HapticPressable>
        <h1>{title}</h1>
      </header>
      {children}
    </div>
  )
}
