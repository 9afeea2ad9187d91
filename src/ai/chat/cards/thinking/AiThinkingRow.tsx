/*
 * Shows one row with who is at work, on what, and a button to stop it. A count of the rows on the
 * screen, shared by all of them, tells a new row whether it follows another and should stand still
 * instead of fading in. The text arrives as one string and is split into name and work here.
 */
import { stop } from 'ionicons/icons'
import { useLayoutEffect, useState } from 'react'
import { useTranslation } from '../../../../i18n/index.ts'
import type { Message } from '../../../../messaging/index.ts'
import { HapticPressable, Icon, Spinner } from '../../../../ui/index.ts'
import css from './AiThinkingRow.module.css'
import { ThinkingSparkle } from './ThinkingSparkle.tsx'

type Props = {
  item: Pick<Message, 'plaintext' | 'agent'>
  onStop?: (() => void) | undefined
  stopping?: boolean
  hintOverride?: string | undefined
}

const BRAINS = ['ruvo-ai-activity', 'ruvo-brain']

/** How many are on the screen. */
let shown = 0

/** A row that takes another's place doesn't fade in: the work goes on. */
function useTakesOver() {
  // Read once, in the first render, while the row that is being replaced is still counted. Reading
  // it later would find that row gone, or count this one.
  const [takesOver] = useState(() => shown > 0)
  // The count goes up and down with the row itself; without the cleanup every later row would take
  // itself for a successor.
  useLayoutEffect(() => {
    shown++
    return () => {
      shown--
    }
  }, [])
  return takesOver
}

/** Who is at work, and on what. Its words change in place. */
export function AiThinkingRow({ item, onStop, stopping = false, hintOverride }: Props) {
  const { t } = useTranslation()
  const { plaintext, agent } = item
  const role = agent && !BRAINS.includes(agent.id) ? agent.role : ''
  const takesOver = useTakesOver()
  // Only the first separator parts the name from the work: "A · B · C" gives "A" and "B · C". Text
  // without one is all name.
  const [who, ...what] = (plaintext || t('aiRoom.thinking')).split(' · ')

  return (
    <div className={css.row} data-still={takesOver || undefined}>
      <ThinkingSparkle />
      <p role="status" className={css.words}>
        <b className={css.title}>
          <span className={css.part}>{who}</span>
          {what.length > 0 && <span className={css.part}>{` · ${what.join(' · ')}`}</span>}
        </b>
        <small className={css.line}>{hintOverride || role || t('aiRoom.thinkingHint')}</small>
      </p>
      {onStop && (
        <HapticPressable
          aria-label={t('aiPlatform.chat.stopAi')}
          className={css.stop}
          disabled={stopping}
          onPress={onStop}
        >
          {stopping ? <Spinner size={16} /> : <Icon icon={stop} size={14} />}
        </HapticPressable>
      )}
    </div>
  )
}
