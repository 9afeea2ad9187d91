import type { ReactNode } from 'react'
import css from './PlatformFooter.module.css'

/** Holds the button that ends a screen: one press away, however long the screen is. */
export const PlatformFooter = ({ children }: { children: ReactNode }) => (
  <footer className={css.footer}>{children}</footer>
)
