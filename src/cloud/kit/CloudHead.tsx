import type { ReactNode } from 'react'
import { useRouter } from '../../page/navigation/index.ts'
import { HapticPressable } from '../../ui/index.ts'
import css from './CloudHead.module.css'

/** A screen's name and the way back, always in sight. `children`: what must be seen from anywhere, too. */
export function CloudHead({ title, children }: { title: string; children?: ReactNode }) {
  const router = useRouter()
  return (
    <header className={css.head}>
      <HapticPressable className={css.back} onPress={router.back}>
        ‹ Назад
      </HapticPressable>
      <h1>{title}</h1>
      {children}
    </header>
  )
}
