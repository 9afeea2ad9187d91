/*
 * A labelled text input with one line below it for either a hint or an error. The label, the input
 * and that line are tied together by ids derived from a single field id.
 */
import { alertCircle } from 'ionicons/icons'
import { useId, type ComponentProps, type ReactNode } from 'react'
import { Icon } from './Icon.tsx'
import css from './TextField.module.css'

type Props = Omit<ComponentProps<'input'>, 'onChange' | 'value'> & {
  label: string
  value: string
  onChangeText: (text: string) => void
  hint?: ReactNode
  /** Takes the hint's place. */
  error?: string | undefined
}

/**
 * The remaining input props are spread before the field's own, so a caller can't override
 * `aria-invalid` or `aria-describedby`. `className` goes to the wrapper, not to the input.
 */
export function TextField({ label, value, onChangeText, hint, error, id, className, ...input }: Props) {
  const ownId = useId()
  // A caller's id wins; the generated one keeps several fields on a page apart.
  const fieldId = id ?? ownId
  const note = error ?? hint

  return (
    <div className={className ? `${css.field} ${className}` : css.field}>
      <label htmlFor={fieldId}>{label}</label>
      <input
        {...input}
        id={fieldId}
        value={value}
        onChange={(event) => onChangeText(event.target.value)}
        aria-invalid={error ? true : undefined}
        aria-describedby={note ? `${fieldId}-note` : undefined}
      />
      {note && (
        <p id={`${fieldId}-note`} className={error ? css.error : css.note} role={error ? 'alert' : undefined}>
          {error && <Icon icon={alertCircle} size={15} />}
          {note}
        </p>
      )}
    </div>
  )
}
