/*
 * Offers emoji by category and hands each pick to its owner, without closing or remembering
 * anything. The chosen category decides which grid is drawn. Tabs, signs and the credits button
 * all cancel the default of their pointer press through keepFocus, so the text field keeps the
 * focus; a new button here needs the same.
 */
import { useState } from 'react'

import { useTranslation } from '../../../i18n/index.ts'
import { moveWithArrows, useAppAlert } from '../../../ui/index.ts'
import { emojiCategories } from './emojiCategories.ts'
import css from './EmojiPicker.module.css'

/** Nine tabs above a grid of eight signs a row. */
export default function EmojiPicker({ onPick }: { onPick: (emoji: string) => void }) {
  const { t } = useTranslation()
  // Holds the category object itself, and the tabs find the chosen one by identity. That works
  // because the list is made once for the module.
  const [chosen, setChosen] = useState(emojiCategories[0])
  return (
    <>
      <div role="tablist" className={css.tabs} onKeyDown={moveWithArrows}>
        {emojiCategories.map((category) => (
          <button
            key={category.id}
            type="button"
            role="tab"
            aria-label={t(`emojiPicker.${category.id}`)}
            aria-selected={category === chosen}
            onPointerDown={keepFocus}
            onClick={() => setChosen(category)}
          >
            {category.icon}
          </button>
        ))}
      </div>
      {/* Anew for each category: it begins at its top. */}
      <div key={chosen.id} className={css.grid}>
        {chosen.emojis.map((emoji) => (
          <button
            key={emoji}
            type="button"
            aria-label={emoji}
            onPointerDown={keepFocus}
            onClick={() => onPick(emoji)}
          >
            {emoji}
          </button>
        ))}
      </div>
      <Credits />
    </>
  )
}

/**
 * Names the sources of the artwork and shows the full notices when pressed.
 */
function Credits() {
  const { showAlert } = useAppAlert()
  async function show() {
    // Fetched at the press, so the long texts aren't loaded along with the picker.
    const { emojiArtworkNotice, emojiUnicodeNotice } = await import('./notices.ts')
    // Both notices go into one alert, the artwork's first.
    const texts = `${emojiArtworkNotice}\n${emojiUnicodeNotice}`
    showAlert('Emoji artwork', texts, undefined, { tone: 'info' })
  }
  return (
    <button
      type="button"
      role="link"
      className={css.credits}
      onPointerDown={keepFocus}
      onClick={() => void show()}
    >
      Fluent Emoji · Microsoft / Noto Emoji · Google
    </button>
  )
}

/** Whoever picks signs goes on writing. */
const keepFocus = (event: { preventDefault: () => void }) => event.preventDefault()
