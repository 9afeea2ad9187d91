import type { ReactNode } from 'react'
import { usePageKeys } from '../../page/layout/usePageKeys.ts'
import { CloudHead } from './CloudHead.tsx'
import css from './CloudPage.module.css'
import { SignedInOnly } from './SignedInOnly.tsx'

type Props = { title: string; children: ReactNode }

/** A screen of bots and channels: one column, with its name and the way back always in sight. */
export const CloudPage = (props: Props) => (
  <SignedInOnly>
    <Column {...props} />
  </SignedInOnly>
)

const Column = ({ title, children }: Props) => (
  <div {...usePageKeys()} aria-label={title} className={css.page}>
    <CloudHead title={title} />
    {children}
  </div>
)
