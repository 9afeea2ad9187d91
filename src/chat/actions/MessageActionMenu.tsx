/*
 * Shows the menu of a selected message in a modal: quick reactions above, and below them either
 * the actions or all reactions. The selection in `actions` opens and closes it. Reactions and
 * actions alike go through `take`, which first takes the message out of the selection and then
 * runs with it.
 */
import { chevronDown, chevronUp } from 'ionicons/icons'
import { useState, type KeyboardEvent, type MouseEvent } from 'react'

import { HapticPressable, Icon, Modal } from '../../ui/index.ts'
import type { Message } from '../../messaging/index.ts'
import { useChat, useSlice } from '../useChat.ts'
import type { MessageActionSelection } from './menu.ts'
import css from './MessageActionMenu.module.css'
import { menuItems } from './menuItems.ts'
import { allReactions, quickReactions } from './reactions.ts'

export function MessageActionMenu() {
  const { actions } = useChat()
  const selection = useSlice(actions, (state) => state.selection)
  return (
    <Modal visible={!!selection} closesAtOnce onRequestClose={actions.clear}>
      {selection && <Menu key={selection.number} selection={selection} />}
    </Modal>
  )
}

/** The second press of a slow double one meets the menu that the first has opened. */
const MEANT_AFTER_MS = 300

function Menu({ selection }: { selection: MessageActionSelection }) {
  const view = useChat()
  const { actions, operations, userId } = view
  const [expanded, setExpanded] = useState(false)
  // The initializer runs once per mount, and the key by selection number mounts a new menu for
  // each selection, so every menu has its own start.
  const [openedAt] = useState(() => performance.now())
  const { message } = selection
  // The user's own reaction, if there is one; its button is shown as pressed.
  const current = message.reactions?.find(({ userIds }) => userIds.includes(userId))?.emoji

  /** The menu is closed before its action begins. */
  const take = (run: (message: Message) => void) => () => {
    const taken = actions.take(selection)
    // If the selection yields no message any more, nothing runs.
    if (taken) run(taken)
  }

  const reaction = (emoji: string) => (
    <HapticPressable
      key={emoji}
      hapticFeedback={false}
      className={emoji === current ? css.mine : css.reaction}
      aria-label={`Реакция ${emoji}`}
      aria-pressed={emoji === current}
      onPress={take((it) => void operations.react(it, emoji))}
    >
      {emoji}
    </HapticPressable>
  )

  // Caught in the capture phase, before buttons or backdrop see it. A click 120 ms after opening
  // is stopped, one after 400 ms passes. Clicks from the keyboard have `detail` 0 and are let
  // through at once.
  const holdOff = (event: MouseEvent) =>
    event.detail > 0 && event.timeStamp - openedAt < MEANT_AFTER_MS && event.stopPropagation()

  return (
    <div className={css.ground} onKeyDown={walk} onClickCapture={holdOff}>
      <div className={css.backdrop} aria-hidden onClick={actions.clear} />
      <div className={css.column}>
        <div className={css.reactions}>
          {quickReactions.map(reaction)}
          <HapticPressable
            className={css.reaction}
            aria-label={expanded ? 'Скрыть все реакции' : 'Показать все реакции'}
            aria-expanded={expanded}
            onPress={() => setExpanded(!expanded)}
          >
            <Icon icon={expanded ? chevronUp : chevronDown} />
          </HapticPressable>
        </div>
        {expanded ? (
          <section className={css.all}>
            <h3>Все реакции</h3>
            <div>{allReactions.map(reaction)}</div>
          </section>
        ) : (
          <div className={css.actions}>
            {menuItems(message, view).map(({ id, label, icon, danger, run }, index) => (
              <HapticPressable
                key={id}
                className={danger ? css.danger : css.action}
                data-autofocus={index === 0 || undefined}
                onPress={take(run)}
              >
                <Icon icon={icon} />
                {label}
              </HapticPressable>
            ))}
          </div>
        )}
      </div>
    </div>
  )
}

/** The arrows lead from button to button, as in every menu. */
function walk(event: KeyboardEvent<HTMLElement>) {
  // Any other key gives undefined and keeps its usual effect.
  const by = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 }[event.key]
  if (!by) return
  event.preventDefault()
  const buttons = [...event.currentTarget.querySelectorAll('button')]
  const at = buttons.findIndex((button) => button === document.activeElement)
  // Adding the length keeps the index from going negative, so the focus runs in a circle. With
  // five buttons, down from the last gives (4 + 1 + 5) % 5 = 0, and up from the first gives 4. If
  // no button has the focus, `at` is -1 and down leads to the first.
  buttons[(at + by + buttons.length) % buttons.length]?.focus()
}
