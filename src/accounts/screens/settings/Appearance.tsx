/*
 * The settings card for theme and language. Both values come from the preferences and are changed
 * through their setters, so what is marked here follows the stored preference and not the click.
 * The one thing kept here is whether the language sheet is open.
 */
import { chevronExpand, languageOutline, moonOutline } from 'ionicons/icons'
import { useState } from 'react'

import { languageOptions, useTranslation } from '../../../i18n/index.ts'
import { usePreferences } from '../../../page/preferences/index.ts'
import { HapticPressable, Icon, moveWithArrows } from '../../../ui/index.ts'
import css from './Card.module.css'
import { LanguagePickerSheet } from './LanguagePickerSheet.tsx'

export function Appearance() {
  const { t } = useTranslation()
  const { theme, setTheme, language, setLanguage } = usePreferences()
  const [isChoosing, setIsChoosing] = useState(false)
  // A language code that isn't among the options falls back to the first one, so the row has a
  // flag and a name to show.
  const current = languageOptions.find(({ code }) => code === language) ?? languageOptions[0]

  // The two theme buttons act as a radio group, with arrow keys handled on the group. Both setters
  // return promises whose failure is dropped on purpose: without the empty `catch` it would
  // surface as an unhandled rejection. No error is shown in that case.
  return (
    <section>
      <h2 className={css.caption}>{t('settings.appearance')}</h2>
      <div className={css.card}>
        <div className={css.row}>
          <span className={css.tile}>
            <Icon icon={moonOutline} />
          </span>
          <div className={css.text}>
            <h3>{t('settings.theme')}</h3>
            <p>{t(`settings.${theme}`)}</p>
          </div>
        </div>
        <div
          className={css.choices}
          role="radiogroup"
          aria-label={t('settings.theme')}
          onKeyDown={moveWithArrows}
        >
          {(['light', 'dark'] as const).map((choice) => (
            <HapticPressable
              key={choice}
              role="radio"
              aria-checked={theme === choice}
              className={css.choice}
              onPress={() => void setTheme(choice).catch(() => {})}
            >
              {t(`settings.${choice}`)}
            </HapticPressable>
          ))}
        </div>
        <div className={css.row}>
          <span className={css.tile}>
            <Icon icon={languageOutline} />
          </span>
          <div className={css.text}>
            <h3>{t('settings.language')}</h3>
            <p>{current.nativeName}</p>
          </div>
          <HapticPressable className={css.open} onPress={() => setIsChoosing(true)}>
            {current.flag} {current.nativeName}
            <Icon icon={chevronExpand} size={16} />
          </HapticPressable>
        </div>
      </div>
      <LanguagePickerSheet
        visible={isChoosing}
        value={language}
        onClose={() => setIsChoosing(false)}
        onSelect={(code) => void setLanguage(code).catch(() => {})}
      />
    </section>
  )
}
