/*
 * Draws the emoji and sticker panel while the expression store says it is open. The tab comes from
 * that store too: emoji go into the draft at the caret, and both sticker tabs share one component
 * with different categories. Tabs and the erase key prevent the pointer's default, so the text
 * field keeps its focus.
 */
import { backspaceOutline } from 'ionicons/icons'
import { lazy, Suspense } from 'react'

import { useTranslation } from '../../../i18n/index.ts'
import { IconButton, moveWithArrows } from '../../../ui/index.ts'
import { useChat, useSlice } from '../../useChat.ts'
import css from './ExpressionPanel.module.css'
import type { ExpressionTab } from './expression.ts'
import { Stickers } from './Stickers.tsx'

/**
 * Loaded when the emoji tab is first drawn. Until then the space below the tabs is empty, as
 * Suspense has no fallback.
 */
const EmojiPicker = lazy(() => import('../../../media/emoji/picker/EmojiPicker.tsx'))

const tabs = [
  { id: 'emoji', label: 'stickers.emojiTitle' },
  { id: 'stickers', label: 'stickers.title' },
  { id: 'text-stickers', label: 'stickers.textTitle' },
] as const satisfies readonly { id: ExpressionTab; label: string }[]

export function ExpressionPanel() {
  const { t } = useTranslation()
  const { expression } = useChat()
  const isOpen = useSlice(expression, (state) => state.isOpen)
  const tab = useSlice(expression, (state) => state.tab)
  // Closing unmounts the content, so the order that Stickers remembers starts afresh at the next
  // opening.
  if (!isOpen) return null
  // The key on Stickers does the same between the two sticker tabs, which would otherwise share
  // one instance.
  return (
    <section className={css.panel} aria-label={t('chat.openEmoji')}>
      <header className={css.head}>
        <div role="tablist" className={css.tabs} onKeyDown={moveWithArrows}>
          {tabs.map(({ id, label }) => (
            <button
              key={id}
              type="button"
              role="tab"
              aria-selected={id === tab}
              onPointerDown={(event) => event.preventDefault()}
              onClick={() => expression.choose(id)}
            >
              {t(label)}
            </button>
          ))}
        </div>
        {tab === 'emoji' && (
          <IconButton
            icon={backspaceOutline}
            label={t('chat.deleteEmoji')}
            onPointerDown={(event) => event.preventDefault()}
            onPress={expression.erase}
          />
        )}
      </header>
      <Suspense>
        {tab === 'emoji' ? (
          <EmojiPicker onPick={expression.insert} />
        ) : (
          <Stickers key={tab} category={tab === 'stickers' ? 'plain' : 'text'} />
        )}
      </Suspense>
    </section>
  )
}
