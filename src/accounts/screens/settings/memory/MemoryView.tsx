/*
 * Shows how much room media and chat history take, and lets the person choose which media kinds to
 * clear. MemoryView is the window around it; Usage subscribes to the store and passes presses back
 * to it through toggle and clear. The view holds no state, so the choice outlives closing for as
 * long as the owner keeps the store.
 */
import { chatbubblesOutline, checkmarkCircle, chevronBack, ellipseOutline } from 'ionicons/icons'
import { useStore } from 'zustand'

import type { AttachmentKind } from '../../../../messaging/index.ts'
import { DesktopWindowTitlebar } from '../../../../page/layout/DesktopWindowTitlebar.tsx'
import { Button, ErrorLine, HapticPressable, Icon, IconButton, Modal } from '../../../../ui/index.ts'
import type { Memory } from './memory.ts'
import css from './MemoryView.module.css'
import { formatCacheSize } from './sizes.ts'

const title = 'Данные и память'
/**
 * The Record type demands a label for each attachment kind, so a new kind cannot compile without
 * one.
 */
const labels: Record<AttachmentKind, string> = {
  image: 'Фото',
  video: 'Видео',
  audio: 'Голосовые сообщения',
  document: 'Документы и прочее',
}

type Props = { memory: Memory; visible: boolean; onClose: () => void }

/** Lies over the whole window. */
export function MemoryView({ memory, visible, onClose }: Props) {
  return (
    <Modal visible={visible} label={title} onRequestClose={onClose}>
      <div className={css.screen}>
        <DesktopWindowTitlebar modal />
        <header className={css.bar}>
          <IconButton icon={chevronBack} label="Закрыть" data-autofocus onPress={onClose} />
          <h1>{title}</h1>
        </header>
        <div className={css.scroll}>
          <Usage memory={memory} />
        </div>
      </div>
    </Modal>
  )
}

function Usage({ memory }: { memory: Memory }) {
  // Toggling replaces the set of chosen kinds instead of changing it in place, which is how this
  // subscription notices a press.
  const { media, historyBytes, chosen, isClearing, problem } = useStore(memory.store)
  // The sum starts from the history, so the total also covers what cannot be cleared here. With 1
  // MB of photos, 0.5 MB of video and 0.5 MB of history it reads "2.0 МБ"; before the first load
  // it is zero.
  const total = media.reduce((sum, { bytes }) => sum + bytes, historyBytes)

  // History is a plain row without a checkbox, as clearing touches media alone. The button is off
  // when no kind is chosen and stays busy until the sizes have been read again. A problem appears
  // below the figures and does not replace them, so the last known sizes remain visible.
  return (
    <div className={css.column}>
      <p className={css.total}>{formatCacheSize(total)}</p>
      <div className={css.card}>
        {media.map(({ kind, bytes }) => (
          <HapticPressable
            key={kind}
            role="checkbox"
            aria-checked={chosen.has(kind)}
            className={css.choice}
            onPress={() => memory.toggle(kind)}
          >
            <Icon icon={chosen.has(kind) ? checkmarkCircle : ellipseOutline} size={22} />
            <span className={css.label}>{labels[kind]}</span>
            <span>{formatCacheSize(bytes)}</span>
          </HapticPressable>
        ))}
        <div className={css.row}>
          <Icon icon={chatbubblesOutline} size={22} />
          <span className={css.label}>Сообщения и данные чатов</span>
          <span>{formatCacheSize(historyBytes)}</span>
        </div>
      </div>
      <Button busy={isClearing} disabled={!chosen.size} onPress={() => void memory.clear()}>
        Очистить выбранный кэш
      </Button>
      <div className={css.notes}>
        <p>
          Уже отправленные файлы можно загрузить повторно, пока они доступны в чате. Открытые файлы и
          незавершённые отправки сохраняются.
        </p>
        <p>Сообщения и данные чатов сохраняются при очистке файлов.</p>
      </div>
      {problem && <ErrorLine>{problem}</ErrorLine>}
    </div>
  )
}
