/*
 * Draws a labelled input or textarea with one line of note below it, either the error or the hint.
 * The caller holds the text: each change goes out through `onChangeText` and comes back as
 * `value`.
 */
import { useId, type ComponentProps, type ReactNode } from 'react'
import { ErrorLine } from '../ErrorLine.tsx'
import css from './TextField.module.css'

type Props = Omit<ComponentProps<'input'>, 'onChange' | 'value'> & {
  label: string
  value: string
  onChangeText: (text: string) => void
  /** Grows with its text. */
  multiline?: boolean
  hint?: ReactNode
  /** Takes the hint's place. */
  error?: string | undefined
}

export function TextField({
  label,
  value,
  onChangeText,
  multiline = false,
  hint,
  error,
  id,
  className,
  ...input
}: Props) {
  const Field = (multiline ? 'textarea' : 'input') as 'input' // all that is used here is the same for both
  const ownId = useId()
  // A caller's id wins over the generated one. Label and note both build on it: "name" gives
  // "name-note", and whichever note is drawn carries that id for aria-describedby.
  const fieldId = id ?? ownId
  const noteId = `${fieldId}-note`

  // An empty error string counts as no error, so the hint shows and the field isn't marked
  // invalid.
  return (
    <div className={className ? `${css.field} ${className}` : css.field}>
      <label htmlFor={fieldId}>{label}</label>
      <Field
        {...input}
        id={fieldId}
        value={value}
        onChange={(event) => onChangeText(event.target.value)}
        aria-invalid={error ? true : undefined}
        aria-describedby={error || hint ? noteId : undefined}
      />
      {error ? (
        <ErrorLine id={noteId}>{error}</ErrorLine>
      ) : (
        hint && (
          <p id={noteId} className={css.note}>
            {hint}
          </p>
        )
      )}
    </div>
  )
}
