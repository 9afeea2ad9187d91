/*
 * Shows the label of the date held by the viewport state, in the current language, and nothing
 * while there is none.
 */
import { useTranslation } from '../../i18n/index.ts'
import { useChat, useSlice } from '../useChat.ts'
import { chatDateLabel } from './rows/days.ts'
import css from './Timeline.module.css'

export function FloatingDate() {
  const { language } = useTranslation()
  const { viewport } = useChat()
  const date = useSlice(viewport, ({ floatingDate }) => floatingDate && chatDateLabel(floatingDate, language))
  return date && <p className={css.floatingDate}>{date}</p>
}
