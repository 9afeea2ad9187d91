/*
 * Edits one text in a bottom sheet, with a heading, a counter and a submit button. The text lives
 * with the caller: a change goes out through `onChangeText` and comes back as `value`, from which
 * the counter and the right to submit are worked out. While `busy`, the text is read-only and
 * can't be submitted.
 */
import { checkmark, createOutline } from 'ionicons/icons'
import type { KeyboardEvent, ReactNode } from 'react'
import { Button } from '../controls/Button.tsx'
import { BottomSheet } from './BottomSheet.tsx'
import { SheetHeading } from './SheetHeading.tsx'
import css from './TextEditorSheet.module.css'

type Props = {
  visible: boolean
  title: string
  description: string
  value: string
  placeholder: string
  submitLabel: string
  busy?: boolean
  /**
   * Counted in UTF-16 units, as the counter does, so one emoji can take two or more.
   */
  maxLength?: number
  /** For names: the Enter key is done with them, and pasted lines become one. */
  oneLine?: boolean
  onChangeText: (text: string) => void
  onClose: () => void
  onSubmit: () => void
  /** Further content between the text and the counter, such as attachments. */
  children?: ReactNode
}

export function TextEditorSheet({
  visible,
  title,
  description,
  value,
  placeholder,
  submitLabel,
  busy = false,
  maxLength = 4000,
  oneLine = false,
  onChangeText,
  onClose,
  onSubmit,
  children,
}: Props) {
  // White space alone can't be submitted, but `value` itself stays untrimmed; the caller gets no
  // cleaned text from here.
  const canSubmit = !busy && !!value.trim()

  function press(event: KeyboardEvent) {
    // While an input method is composing, Enter picks a candidate and must not submit. Without
    // `oneLine` it stays a line break.
    if (!oneLine || event.key !== 'Enter' || event.nativeEvent.isComposing) return
    // Comes before the check, so Enter adds no line break even when there is nothing to submit.
    event.preventDefault()
    if (canSubmit) onSubmit()
  }

  return (
    <BottomSheet
      visible={visible}
      label={title}
      busy={busy}
      onClose={onClose}
      className={children ? `${css.sheet} ${css.tall}` : css.sheet}
    >
      <div className={css.body}>
        <SheetHeading icon={createOutline} title={title} text={description} busy={busy} onClose={onClose} />
        <textarea
          data-autofocus
          className={oneLine ? css.name : css.text}
          aria-label={title}
          value={value}
          placeholder={placeholder}
          maxLength={maxLength}
          readOnly={busy}
          onChange={({ target }) =>
            onChangeText(oneLine ? target.value.replace(/\s*\n\s*/g, ' ') : target.value)
          }
          onKeyDown={press}
        />
        {children}
      </div>
      <footer className={css.footer}>
        <span>
          {value.length}/{maxLength}
        </span>
        <Button icon={checkmark} busy={busy} disabled={!canSubmit} className={css.save} onPress={onSubmit}>
          {submitLabel}
        </Button>
      </footer>
    </BottomSheet>
  )
}
