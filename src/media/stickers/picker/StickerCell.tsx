/*
 * One sticker in the picker's grid, and the picture inside it. A short press sends the sticker and
 * a long one hands it to the panel for the preview. While the cell may move, the animated file is
 * loaded over the still one, which is covered as soon as the other has arrived.
 */
import { memo, useState } from 'react'

import { useTranslation } from '../../../i18n/index.ts'
import { HapticPressable, Spinner } from '../../../ui/index.ts'
import type { CatalogueSticker } from '../catalogue/index.ts'
import css from './StickerCell.module.css'

/**
 * Milliseconds of pressing after which a press counts as a hold.
 */
const HOLD_MS = 350

type Props = {
  sticker: CatalogueSticker
  moving: boolean
  sending: boolean
  disabled: boolean
  tabIndex: 0 | -1
  onSend: (stickerId: string) => void
  onHold: (sticker: CatalogueSticker) => void
}

/**
 * Drawn again only when a prop changes, which spares the other cells while the panel scrolls. That
 * works as long as the callbacks keep their identity between renders.
 */
export const StickerCell = memo(function StickerCell(props: Props) {
  // `disabled` is checked in both handlers, because `aria-disabled` alone stops no press.
  const { sticker, moving, sending, disabled, tabIndex, onSend, onHold } = props
  const { t } = useTranslation()
  return (
    <HapticPressable
      className={css.cell}
      aria-label={`${sticker.emoji} ${sticker.name}`}
      aria-description={t('stickers.previewHint')}
      tabIndex={tabIndex}
      aria-disabled={disabled} // it keeps the focus: a sticker is sent in no time
      longPressMs={HOLD_MS}
      onLongPress={() => disabled || onHold(sticker)}
      onPress={() => disabled || onSend(sticker.id)}
    >
      <MovingPicture sticker={sticker} moving={moving} />
      {sending && (
        <span className={css.sending}>
          <Spinner />
        </span>
      )}
    </HapticPressable>
  )
})

/** The still picture stands until the whole one is there. */
export function MovingPicture({ sticker, moving }: { sticker: CatalogueSticker; moving: boolean }) {
  // True once the animated file has loaded.
  const [moves, setMoves] = useState(false)
  // Reset during the render, when the animated picture is taken out. Otherwise the still one would
  // be covered at the next start, before the animated one had loaded again.
  if (!moving && moves) setMoves(false)
  return (
    <>
      <img src={sticker.poster} alt="" draggable={false} className={moves ? css.covered : css.still} />
      {moving && <img src={sticker.asset} alt="" draggable={false} onLoad={() => setMoves(true)} />}
    </>
  )
}
