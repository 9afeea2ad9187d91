/*
 * Draws a message that is a single emoji as a large button. Each press raises a counter that is
 * part of `playKey`, so the key differs from the last one and the animation can run again.
 */
import { useState } from 'react'

import { AnimatedEmoji } from '../../../media/emoji/index.ts'
import { usePicturesMove } from '../../media/usePicturesMove.ts'
import { useChat } from '../../useChat.ts'
import css from './BigEmoji.module.css'

/**
 * The exported height is derived from this, 144 + 24 = 168, so the guess in Text.tsx follows a
 * change here.
 */
const SIZE = 144
/** With its time. */
export const BIG_EMOJI_PX = SIZE + 24

/** A message that is one emoji. A press plays it again. */
export function BigEmoji({ messageId, emoji }: { messageId: string; emoji: string }) {
  const { actions } = useChat()
  const mayMove = usePicturesMove()
  const [replays, setReplays] = useState(0)
  return (
    <button
      type="button"
      tabIndex={-1}
      className={css.emoji}
      aria-description="Нажмите, чтобы повторить анимацию"
      onClick={(event) => {
        event.stopPropagation()
        actions.clear()
        setReplays(replays + 1)
      }}
    >
      <AnimatedEmoji emoji={emoji} size={SIZE} active={mayMove} playKey={`${messageId}:${replays}`} />
    </button>
  )
}
