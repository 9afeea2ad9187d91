import { search } from 'ionicons/icons'
import { Icon } from '../Icon.tsx'
import { Spinner } from '../Spinner.tsx'
import css from './SearchField.module.css'

type Props = {
  /** Name and placeholder in one. */
  label: string
  value: string
  onChangeText: (text: string) => void
  searching?: boolean
  autoFocus?: boolean
}

/** Stands above a list that it narrows down. */
export const SearchField = ({ label, value, onChangeText, searching = false, autoFocus }: Props) => (
  <label className={css.search}>
    <Icon icon={search} size={16} />
    <input
      value={value}
      placeholder={label}
      aria-label={label}
      autoFocus={autoFocus}
      data-autofocus={autoFocus} // a modal gives the focus away itself
      autoCapitalize="off"
      autoComplete="off"
      spellCheck={false}
      onChange={(event) => onChangeText(event.target.value)}
      onKeyDown={(event) => {
        if (event.key !== 'Escape' || !value || event.nativeEvent.isComposing) return
        event.stopPropagation() // the next one is for the sheet or the page around it
        onChangeText('')
      }}
    />
    {searching && <Spinner size={16} />}
  </label>
)
