/*
 * Lists the loaded messages in the order of the store and puts under each the actions that this
 * person may take. The rights come from mayWrite and mayChange; replying and editing only fill the
 * draft, whereas pinning, deleting, opening files and pressing bot buttons go to the view. Its
 * results return through the store.
 */
import { memo, useState } from 'react'
import { useStore } from 'zustand'
import type { CloudChat, CloudMessage } from '../../../supabase/functions/_cloud/contract.ts'
import { useAuth } from '../../accounts/index.ts'
import { HapticPressable } from '../../ui/index.ts'
import { CloudButton } from '../kit/index.ts'
import { mayChange, mayWrite } from './allowed.ts'
import type { CloudChatView } from './cloudChat.ts'
import { CloudMessageBody } from './CloudMessageBody.tsx'
import css from './CloudMessages.module.css'

type Props = { chat: CloudChat; view: CloudChatView }

export function CloudMessages({ chat, view }: Props) {
  const userId = useAuth().user?.id ?? ''
  const messages = useStore(view.store, (state) => state.messages)
  const hasOlder = useStore(view.store, (state) => state.hasOlder)
  return (
    <div className={css.messages} role="feed" aria-label="Сообщения">
      {messages.length > 0 && hasOlder && <OlderButton view={view} />}
      {messages.map((message) => (
        <Message key={message.id} message={message} chat={chat} view={view} userId={userId} />
      ))}
    </div>
  )
}

function OlderButton({ view }: { view: CloudChatView }) {
  // Loading is tracked here and not in the view, so fetching an older page marks only this button
  // as busy.
  const [isLoading, setIsLoading] = useState(false)
  async function load() {
    setIsLoading(true)
    await view.showOlder()
    setIsLoading(false)
  }
  return (
    <CloudButton
      secondary
      title="Показать предыдущие сообщения"
      busy={isLoading}
      onPress={() => void load()}
    />
  )
}

/**
 * Every field is compared by reference in memo, so a poll must hand back the same message and chat
 * objects when nothing has changed, or the whole list is drawn again.
 */
type MessageProps = Props & { message: CloudMessage; userId: string }

/** Drawn again only when something about it has changed. */
const Message = memo(function Message({ message, chat, view, userId }: MessageProps) {
  const isOwn = message.sender_id === userId
  // A right that is missing leaves a falsy entry, which the filter drops. The titles serve as
  // keys, so no two actions of a message may share one. Pinning needs the edit right and exists
  // only in channels.
  const actions = [
    mayWrite(chat) && { title: 'Ответить', run: () => view.draft.reply(message) },
    mayChange(chat, message, 'edit', userId) && { title: 'Изменить', run: () => view.draft.edit(message) },
    chat.kind === 'channel' &&
      mayChange(chat, message, 'edit', userId) && {
        title: message.pinned ? 'Открепить' : 'Закрепить',
        run: () => void view.pin(message),
      },
    mayChange(chat, message, 'delete', userId) && {
      title: 'Удалить сообщение',
      run: () => void view.remove(message),
    },
  ].filter((action) => !!action)

  return (
    <article className={chat.kind === 'bot' && isOwn ? css.own : css.message}>
      <CloudMessageBody
        message={message}
        look={chat.kind === 'channel' ? 'post' : isOwn ? 'own' : 'bot'}
        onFile={view.openFile}
        onCallback={(data) => view.press(message.id, data)}
      />
      {actions.length > 0 && (
        <div className={css.actions}>
          {actions.map(({ title, run }) => (
            <HapticPressable key={title} onPress={run}>
              {title}
            </HapticPressable>
          ))}
        </div>
      )}
    </article>
  )
})
