/*
 * Shows the available languages as a radio group in a bottom sheet and reports the chosen code to
 * its owner. It keeps no choice of its own: the checked entry is the one whose code equals the
 * value passed in. A press reports the code and then closes the sheet, while the close and cancel
 * buttons only close it.
 */
import { close, languageOutline } from 'ionicons/icons'

import { languageOptions, useTranslation, type LanguageCode } from '../../../i18n/index.ts'
import { HapticPressable, Icon, IconButton, moveWithArrows } from '../../../ui/index.ts'
import { BottomSheet, SheetCancelButton } from '../../../ui/sheets/index.ts'
import card from './Card.module.css'
import css from './LanguagePickerSheet.module.css'

type Props = {
  visible: boolean
  value: LanguageCode
  onClose: () => void
  onSelect: (code: LanguageCode) => void
}

export function LanguagePickerSheet({ visible, value, onClose, onSelect }: Props) {
  const { t } = useTranslation()
  // React would write a false data attribute as the text "false", hence the "|| undefined": it
  // leaves data-autofocus off every entry but the current one.
  return (
    <BottomSheet
      visible={visible}
      label={t('settings.language')}
      onClose={onClose}
      dragHeading
      className={css.sheet}
    >
      <header className={css.heading}>
        <span className={card.tile}>
          <Icon icon={languageOutline} />
        </span>
        <div className={card.text}>
          <h3>{t('settings.language')}</h3>
          <p>{t('settings.languageHint')}</p>
        </div>
        <IconButton icon={close} label={t('common.close')} onPress={onClose} />
      </header>
      <div
        className={css.list}
        role="radiogroup"
        aria-label={t('settings.language')}
        onKeyDown={moveWithArrows}
      >
        {languageOptions.map(({ code, flag, nativeName }) => (
          <HapticPressable
            key={code}
            role="radio"
            aria-checked={code === value}
            data-autofocus={code === value || undefined}
            className={card.choice}
            onPress={() => {
              // Called even when the current language is pressed again, so the owner must accept
              // an unchanged code.
              onSelect(code)
              onClose()
            }}
          >
            {flag} {nativeName}
          </HapticPressable>
        ))}
      </div>
      <SheetCancelButton onClose={onClose} />
    </BottomSheet>
  )
}
