/*
 * A muted button with the shared translated cancel label, which calls `onClose` when pressed and
 * leaves the closing to its caller.
 */
import { useTranslation } from '../../../i18n/index.ts'
import { Button } from '../Button.tsx'
import css from './SheetCancelButton.module.css'

export function SheetCancelButton({
  onClose,
  disabled = false,
}: {
  onClose: () => void
  disabled?: boolean
}) {
  const { t } = useTranslation()
  return (
    <Button look="muted" className={css.cancel} disabled={disabled} onPress={onClose}>
      {t('common.cancel')}
    </Button>
  )
}
