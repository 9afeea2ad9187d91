/*
 * A muted, translated cancel button that leaves closing to the caller; the rest props go on to
 * Button, so a sheet can mark it with `data-autofocus`.
 */
import { useTranslation } from '../../i18n/index.ts'
import { Button } from '../controls/Button.tsx'
import css from './SheetCancelButton.module.css'

export function SheetCancelButton({
  onClose,
  disabled = false,
  ...rest
}: {
  onClose: () => void
  disabled?: boolean
  'data-autofocus'?: true | undefined
}) {
  const { t } = useTranslation()
  return (
    <Button {...rest} look="muted" className={css.cancel} disabled={disabled} onPress={onClose}>
      {t('common.cancel')}
    </Button>
  )
}
