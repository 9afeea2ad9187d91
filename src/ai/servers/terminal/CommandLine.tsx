import { useTranslation } from '../../../i18n/index.ts'
import { TextField } from '../../../ui/index.ts'
import { PrimaryButton } from '../../kit/index.ts'
import css from './Terminal.module.css'

type Props = {
  value: string
  folder: string
  busy: boolean
  onChangeText: (text: string) => void
  onSubmit: () => void
}

export function CommandLine({ value, folder, busy, onChangeText, onSubmit }: Props) {
  const { t } = useTranslation()
  return (
    <form
      className={css.line}
      onSubmit={(event) => {
        event.preventDefault()
        if (value.trim() && !busy) onSubmit()
      }}
    >
      <TextField
        autoComplete="off"
        autoCapitalize="none"
        autoCorrect="off"
        spellCheck={false}
        label={t('serverTerminal.command')}
        placeholder={t('serverTerminal.commandPlaceholder')}
        hint={folder && `${t('serverTerminal.currentDirectory')}: ${folder}`}
        value={value}
        readOnly={busy}
        onChangeText={onChangeText}
      />
      <PrimaryButton
        label={t('serverTerminal.reviewCommand')}
        disabled={!value.trim()}
        busy={busy}
        onPress={onSubmit}
      />
    </form>
  )
}
