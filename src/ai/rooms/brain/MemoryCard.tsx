/*
 * Shows one thing a room remembers, with its status, scope and source, and buttons to pause,
 * restore or forget it if it is editable. It changes nothing itself: the wanted status goes to
 * onChange, and the card shows the new one once the parent passes it in.
 */
import { checkmark, pause } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { Button, useAppAlert } from '../../../ui/index.ts'
import type { RoomMemory, RoomMemoryStatus } from '../../data/index.ts'
import { AppChip, SurfaceCard } from '../../kit/index.ts'
import css from './MemoryCard.module.css'
import { memoryText } from './memoryText.ts'
import { wordsIn } from './words.ts'

type Props = { memory: RoomMemory; busy: boolean; onChange: (status: RoomMemoryStatus) => void }

export function MemoryCard({ memory, busy, onChange }: Props) {
  const words = wordsIn(useTranslation().language)
  const { showAlert } = useAppAlert()
  const { status, scopeType, sourceType, editable } = memory
  // Any status but 'active' counts as paused here, so the first button then offers to restore the
  // memory.
  const isActive = status === 'active'

  // Asks first, unlike disabling, which the same button can undo. The status is sent only from the
  // destructive choice; cancelling sends nothing.
  const forget = () =>
    showAlert(words.forgetTitle, words.forgetHint, [
      { text: words.cancel, style: 'cancel' },
      { text: words.forget, style: 'destructive', onPress: () => onChange('forgotten') },
    ])

  return (
    <SurfaceCard>
      <div className={css.head}>
        <AppChip icon={isActive ? checkmark : pause} label={words[status]} active={isActive} />
        <small>
          {scopeType} · {sourceType.replaceAll('_', ' ')}
        </small>
      </div>
      <p className={css.text}>{memoryText(memory)}</p>
      {editable && (
        <div className={css.buttons}>
          <Button look="muted" disabled={busy} onPress={() => onChange(isActive ? 'disabled' : 'active')}>
            {isActive ? words.disable : words.restore}
          </Button>
          <Button look="muted" disabled={busy} className={css.forget} onPress={forget}>
            {words.forget}
          </Button>
        </div>
      )}
    </SurfaceCard>
  )
}
