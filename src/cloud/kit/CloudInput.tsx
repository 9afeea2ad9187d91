/*
 * Gives `TextField` this folder's styling, adds a caller's class to it, and turns autocorrection
 * off by default.
 */
import type { ComponentProps } from 'react'
import { TextField } from '../../ui/index.ts'
import css from './CloudInput.module.css'

export const CloudInput = ({ className, ...field }: ComponentProps<typeof TextField>) => (
  <TextField autoCorrect="off" {...field} className={className ? `${css.field} ${className}` : css.field} />
)
