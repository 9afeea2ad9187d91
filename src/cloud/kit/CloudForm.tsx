/*
 * Puts fields and their button into one form, so that Enter and a press lead to the same
 * `onPress`.
 */
import type { ComponentProps, ReactNode } from 'react'
import { CloudButton } from './CloudButton.tsx'
import css from './CloudForm.module.css'

type Props = Omit<ComponentProps<typeof CloudButton>, 'busy' | 'icon'> & { children: ReactNode }

/** A question and its button, which Enter presses, too. */
export const CloudForm = ({ children, ...button }: Props) => (
  <form
    className={css.form}
    onSubmit={(event) => {
      // Without this the browser would submit the form itself and load the page anew.
      event.preventDefault()
      if (!button.disabled) button.onPress()
    }}
  >
    {children}
    <CloudButton {...button} />
  </form>
)
