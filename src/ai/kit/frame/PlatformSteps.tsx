import type { ReactNode } from 'react'
import { PlatformFooter } from './PlatformFooter.tsx'
import { PlatformHeader } from './PlatformHeader.tsx'
import { PlatformScreen } from './PlatformScreen.tsx'
import css from './PlatformSteps.module.css'

type Props = {
  title: string
  subtitle: string
  step: number
  steps: number
  /** To the step before; without it the way back leaves the screen. */
  onBack: (() => void) | undefined
  /** The button that leads on. */
  footer: ReactNode
  children: ReactNode
}

/** A long form in short steps: its ends stay where they are, what is between them scrolls and begins at the top. */
export const PlatformSteps = ({ title, subtitle, step, steps, onBack, footer, children }: Props) => (
  <PlatformScreen scroll={false}>
    <PlatformHeader title={title} subtitle={subtitle} onBack={onBack} />
    <div className={css.progress} aria-hidden>
      {Array.from({ length: steps }, (_, at) => (
        <i key={at} data-done={at < step || undefined} />
      ))}
    </div>
    <div key={step} className={css.step}>
      {children}
    </div>
    <PlatformFooter>{footer}</PlatformFooter>
  </PlatformScreen>
)
