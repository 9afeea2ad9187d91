/*
 * Shows the held sticker in motion with its name, and calls `onEnd` when the hold is over. The
 * parent then takes it away.
 */
import { useEffect, useState } from 'react'

import { useTranslation } from '../../../i18n/index.ts'
import type { CatalogueSticker } from '../catalogue/index.ts'
import css from './StickerPanel.module.css'

/** One sticker large, for as long as it is held. */
export function StickerPreview({ sticker, onEnd }: { sticker: CatalogueSticker; onEnd: () => void }) {
  const { t } = useTranslation()
  // Switches to the still picture once. If that fails too, the state doesn't change and nothing is
  // tried again.
  const [failed, setFailed] = useState(false)
  useEffect(() => {
    // Listened for on the window, since the finger may be lifted away from the cell where the
    // press began. `blur` covers a window that loses the focus meanwhile.
    const ends = ['pointerup', 'pointercancel', 'blur'] as const
    for (const name of ends) addEventListener(name, onEnd)
    return () => {
      for (const name of ends) removeEventListener(name, onEnd)
    }
  }, [onEnd])
  return (
    <div className={css.preview}>
      <img src={failed ? sticker.poster : sticker.asset} alt="" onError={() => setFailed(true)} />
      <span>{failed ? t('stickers.unavailable') : sticker.name}</span>
    </div>
  )
}
