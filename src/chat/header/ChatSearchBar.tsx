/*
 * Draws the search field with its result count and the two arrows. What is typed goes to the
 * search store through ask, and the query, hits and index come back from there, so the field holds
 * no state of its own. Arrows and Enter step through the same hits.
 */
import { chevronBack, chevronDown, chevronUp, search as searchIcon } from 'ionicons/icons'
import type { KeyboardEvent } from 'react'

import { useTranslation } from '../../i18n/index.ts'
import { Icon, IconButton } from '../../ui/index.ts'
import { useChat, useSlice } from '../useChat.ts'
import css from './ChatHeader.module.css'

export function ChatSearchBar() {
  const { t } = useTranslation()
  const { search } = useChat()
  const query = useSlice(search, (state) => state.query)
  const total = useSlice(search, ({ hits }) => hits.length)
  const index = useSlice(search, (state) => state.index)
  // The index counts from 0, so index 0 of 5 hits is given out as current 1, total 5. Without
  // hits, a query of mere spaces trims to an empty string and shows no message.
  const count = total
    ? t('chat.searchResult', { current: index + 1, total })
    : query.trim() && t('chat.searchNoResults')

  // Enter goes to the older hit, with Shift to the newer one. While an input method is composing,
  // Enter confirms the characters and must not step.
  function press({ key, shiftKey, nativeEvent }: KeyboardEvent) {
    if (key === 'Enter' && !nativeEvent.isComposing) (shiftKey ? search.newer : search.older)()
  }

  return (
    <header className={css.header} role="search">
      <div className={css.wideBar}>
        <IconButton icon={chevronBack} label={t('chat.searchMessages')} onPress={search.close} />
        <label className={css.search}>
          <Icon icon={searchIcon} size={16} />
          <input
            ref={focusAtOnce}
            value={query}
            placeholder={t('chat.searchMessages')}
            aria-label={t('chat.searchMessages')}
            autoCapitalize="off"
            autoComplete="off"
            autoCorrect="off"
            enterKeyHint="search"
            spellCheck={false}
            onChange={({ target }) => search.ask(target.value)}
            onKeyDown={press}
          />
        </label>
        <span className={css.count} role="status">
          {count}
        </span>
        <IconButton
          icon={chevronUp}
          label={t('chat.previousResult')}
          disabled={!total}
          onPress={search.older}
        />
        <IconButton
          icon={chevronDown}
          label={t('chat.nextResult')}
          disabled={!total}
          onPress={search.newer}
        />
      </div>
    </header>
  )
}

/**
 * Kept outside the component so that its identity never changes: React calls a new ref callback
 * again after a render, which would pull the focus back here.
 */
const focusAtOnce = (input: HTMLInputElement | null) => input?.focus()
