import { useEffect, useLayoutEffect, useRef, type ClipboardEvent, type KeyboardEvent } from 'react'

import { useTranslation } from '../../i18n/index.ts'
import { useChatActivity, useMessengerState } from '../../messaging/index.ts'
import { useAppAlert, useWideWindow } from '../../ui/index.ts'
import { useChat, useSlice } from '../useChat.ts'
import css from './Composer.module.css'
import { useMentions } from './useMentions.ts'

const LONGEST = 4000

/** The one part of the screen that a key press draws anew. */
export function MessageField() {
  const { t } = useTranslation()
  const { draft, attaching, submit, recording, conversationId, userId } = useChat()
  const text = useSlice(draft, (state) => state.text)
  const editing = useSlice(draft, (state) => !!state.editing)
  const hasFiles = useSlice(draft, (state) => state.files.length > 0)
  const focus = useSlice(draft, (state) => state.focus)
  const mentions = useMentions()
  const { showAlert } = useAppAlert()
  const field = useRef<HTMLTextAreaElement>(null)
  const wide = useWideWindow()

  const isDirect = useMessengerState(
    ({ conversations }) => conversations.find(({ id }) => id === conversationId)?.type === 'direct',
  )
  const records = useSlice(recording, ({ mode, phase }) => {
    if (phase !== 'recording') return undefined
    return mode === 'audio' ? 'voice' : 'video'
  })
  const tellTyping = useChatActivity({
    conversationId: isDirect ? conversationId : undefined,
    userId,
    active: true,
    hasText: !!text.trim(),
    records,
  })

  useLayoutEffect(() => {
    if (!focus) return undefined
    const take = () => {
      const { caret } = draft.store.getState()
      field.current!.focus({ preventScroll: true })
      field.current!.setSelectionRange(caret, caret)
    }
    take()
    // A menu that is just closing holds the focus until it is gone, and then gives it back to a message.
    const frame = requestAnimationFrame(() => document.activeElement !== field.current && take())
    return () => cancelAnimationFrame(frame)
  }, [draft, focus])

  // Whoever opens a chat can write at once, unless he is writing elsewhere.
  useEffect(() => {
    if (!wide) return undefined
    // After the chat was drawn: a change of focus makes the browser lay out everything there and then.
    return afterFrame(() => {
      if (!document.activeElement?.matches('input, textarea')) field.current?.focus({ preventScroll: true })
    })
  }, [wide, draft])

  function press(event: KeyboardEvent<HTMLTextAreaElement>) {
    const { isComposing, keyCode } = event.nativeEvent
    // 229: the key belongs to an input method, whatever else the event says.
    if (event.shiftKey || isComposing || keyCode === 229) return
    const [first] = mentions.suggestions
    if (event.key === 'Tab' && first) {
      event.preventDefault()
      mentions.choose(first)
    }
    if (!wide || event.key !== 'Enter') return
    event.preventDefault()
    if (!event.repeat) void submit()
  }

  /** The field cuts off what is too long, and says nothing. */
  function paste(event: ClipboardEvent<HTMLTextAreaElement>) {
    const { clipboardData, currentTarget } = event
    if (attaching.paste(clipboardData)) return event.preventDefault()
    const { value, selectionStart, selectionEnd } = currentTarget
    const room = LONGEST - value.length + selectionEnd - selectionStart
    if (clipboardData.getData('text').replaceAll('\r\n', '\n').length > room)
      showAlert(t('chat.pasteCutTitle'), t('chat.pasteCutHint', { limit: LONGEST }))
  }

  return (
    <textarea
      ref={field}
      id="ruvo-composer-input"
      className={css.text}
      rows={1}
      dir="auto"
      maxLength={LONGEST}
      value={text}
      placeholder={t(editing ? 'chat.editMessage' : hasFiles ? 'chat.captionPlaceholder' : 'chat.message')}
      aria-label={t('chat.message')}
      onChange={({ target }) => {
        draft.type(target.value, target.selectionStart)
        tellTyping(!!target.value.trim())
      }}
      onSelect={({ currentTarget }) =>
        draft.caretMoved(currentTarget.selectionStart, currentTarget.selectionEnd)
      }
      onKeyDown={press}
      onPaste={paste}
      onBlur={() => tellTyping(false)}
    />
  )
}

function afterFrame(work: () => void): () => void {
  const frame = requestAnimationFrame(() => setTimeout(work))
  return () => cancelAnimationFrame(frame)
}
