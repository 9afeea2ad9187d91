import type { ReactNode } from 'react'
import { ErrorLine } from '../../ui/index.ts'
import css from './CloudText.module.css'

type Props = {
  children: ReactNode
  error?: boolean
  /** For what is said once and needn't be read again. */
  quiet?: boolean
}

export const CloudText = ({ children, error = false, quiet = false }: Props) =>
  error ? <ErrorLine>{children}</ErrorLine> : <p className={quiet ? css.quiet : css.text}>{children}</p>
