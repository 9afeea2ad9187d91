/*
 * Draws an icon, a title with an explaining text, and a translated close button whose press goes
 * straight to `onClose`.
 */
import { close } from 'ionicons/icons'
import { useTranslation } from '../../i18n/index.ts'
import { IconButton } from '../controls/Button.tsx'
import { Icon, type IconDrawing } from '../Icon.tsx'
import css from './SheetHeading.module.css'

/**
 * `busy` disables the close button. It needs the same value as the sheet around it, since
 * BottomSheet itself holds back only Escape, the ground and the drag.
 */
type Props = { icon: IconDrawing; title: string; text: string; busy: boolean; onClose: () => void }

/** Says what a sheet is for, beside the way out of it. */
export function SheetHeading({ icon, title, text, busy, onClose }: Props) {
  const { t } = useTranslation()
  return (
    <header className={css.heading}>
      <span className={css.tile}>
        <Icon icon={icon} />
      </span>
      <div className={css.titles}>
        <h2>{title}</h2>
        <p>{text}</p>
      </div>
      <IconButton
        icon={close}
        iconSize={22}
        label={t('common.close')}
        className={css.close}
        disabled={busy}
        onPress={onClose}
      />
    </header>
  )
}
