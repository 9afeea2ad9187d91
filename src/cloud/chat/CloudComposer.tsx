/*
 * Lets somebody write, format, attach, reply and edit, all on the draft that belongs to the view.
 * Typing goes straight into the draft store and comes back as the field's value, while sending
 * goes through view.submit, which takes what the draft holds. Buttons offered by a bot go through
 * view.say instead and leave the draft untouched. After most actions the focus returns to the
 * field, so that writing can go on.
 */
import { useLayoutEffect, useRef, type KeyboardEvent } from 'react'
import { useStore } from 'zustand'
import { HapticPressable, useWideWindow } from '../../ui/index.ts'
import { CloudButton, CloudInput } from '../kit/index.ts'
import { offeredKeyboard } from './allowed.ts'
import type { CloudChatView } from './cloudChat.ts'
import css from './CloudComposer.module.css'
import { type CloudDraft, hasContent, longest } from './draft.ts'

type Props = {
  view: CloudChatView
  /** Whoever says something wants to see it. */
  onSend: () => void
}

export function CloudComposer({ view, onSend }: Props) {
  const { draft } = view
  const content = useStore(draft.store)
  const busy = useStore(view.store, (state) => state.busy)
  const { text, bold, media, editing } = content
  const wide = useWideWindow()
  const field = useFocus(draft)
  const isBegun = !!content.replyTo || !!editing

  const goOn = () => field.current?.focus({ preventScroll: true })
  function send() {
    // The submission isn't awaited: the list scrolls to the newest message and the field has the
    // focus again while the message is still on its way.
    onSend()
    void view.submit()
    goOn()
  }

  function press(event: KeyboardEvent) {
    // 229: the key belongs to an input method, whatever else the event says.
    if (event.nativeEvent.isComposing || event.keyCode === 229) return
    if (event.key === 'Escape' && isBegun) {
      event.preventDefault()
      draft.cancel()
    }
    // In a narrow window Enter starts a new line and sending is left to the button; Shift+Enter
    // starts one everywhere.
    if (event.key !== 'Enter' || event.shiftKey || !wide) return
    event.preventDefault()
    // The default is prevented before this check, so a key held down neither sends again nor adds
    // empty lines.
    if (!event.repeat) send()
  }

  return (
    <div className={css.composer}>
      <Target draft={draft} />
      <CloudInput
        ref={field}
        multiline
        className={css.field}
        label={editing ? 'Изменить сообщение' : 'Сообщение'}
        value={text}
        onChangeText={draft.type}
        maxLength={longest(content)}
        autoCorrect="on"
        dir="auto"
        onKeyDown={press}
      />
      {media.length > 0 && !editing && (
        <div className={css.files}>
          <p>Прикреплено файлов: {media.length}</p>
          <CloudButton secondary title="Убрать вложения" onPress={() => draft.attach([])} />
        </div>
      )}
      <div className={css.buttons}>
        <CloudButton
          secondary
          title={bold ? 'Жирный текст: включён' : 'Жирный текст'}
          aria-pressed={bold}
          onPress={() => {
            draft.toggleBold()
            goOn()
          }}
        />
        {!editing && (
          <CloudButton
            secondary
            title="Добавить фото или файл"
            disabled={busy}
            onPress={() => void view.attach().then(goOn)}
          />
        )}
        <CloudButton
          title={busy ? 'Отправка…' : editing ? 'Сохранить' : 'Отправить'}
          disabled={busy || !hasContent(content)}
          onPress={send}
        />
      </div>
      <ReplyKeyboard view={view} onSend={onSend} />
    </div>
  )
}

/** The message that is answered or changed. */
function Target({ draft }: { draft: CloudDraft }) {
  const { replyTo, editing } = useStore(draft.store)
  // Editing takes precedence over replying, here as in useFocus.
  const target = editing ?? replyTo
  if (!target) return null
  return (
    <div className={css.target}>
      <p className={css.cut}>
        {editing ? 'Изменение сообщения' : 'Ответ'}: {target.text}
      </p>
      <HapticPressable onPress={draft.cancel}>Отменить</HapticPressable>
    </div>
  )
}

function ReplyKeyboard({ view, onSend }: Props) {
  // The selector returns just the messages, whose reference is stable while nothing changes;
  // offeredKeyboard builds a new array at each call and therefore runs outside it.
  const buttons = offeredKeyboard(useStore(view.store, (state) => state.messages))
  const busy = useStore(view.store, (state) => state.busy)
  if (!buttons.length) return null
  return (
    <div className={css.keyboard}>
      {buttons.map(({ text }, index) => (
        <CloudButton
          key={index}
          secondary
          title={text}
          disabled={busy}
          onPress={() => {
            onSend()
            void view.say(text)
          }}
        />
      ))}
    </div>
  )
}

/** Whoever opens a chat can write at once, unless they are writing elsewhere; so can whoever answers or changes. */
function useFocus(draft: CloudDraft) {
  const field = useRef<HTMLInputElement>(null)
  const target = useStore(draft.store, ({ editing, replyTo }) => editing ?? replyTo)
  const wide = useWideWindow()
  useLayoutEffect(() => {
    const element = field.current!
    // Without a target the field is focused only in a wide window, and only if no other field has
    // the focus. On a phone, opening a chat thus doesn't bring up the keyboard.
    if (!target && (!wide || document.activeElement?.matches('input, textarea'))) return
    element.focus({ preventScroll: true })
    // Puts the caret behind the text, which matters when an edited message has just filled the
    // field.
    element.setSelectionRange(element.value.length, element.value.length)
  }, [target, wide])
  return field
}
