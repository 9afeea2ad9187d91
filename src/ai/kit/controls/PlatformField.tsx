/*
 * A text field with a fixed look: callers can override `autoComplete`, but not the class, which
 * comes after their props.
 */
import type { ComponentProps } from 'react'
import { TextField } from '../../../ui/index.ts'
import css from './PlatformField.module.css'

export const PlatformField = (props: Omit<ComponentProps<typeof TextField>, 'className'>) => (
  <TextField autoComplete="off" {...props} className={css.field} />
)
