import { withoutCapitals } from '../../messaging/index.ts'
import { usePath } from '../../page/navigation/index.ts'
import { moveWithArrows } from '../../ui/index.ts'
import { useCloud } from '../CloudProvider.tsx'
import css from './CloudInbox.module.css'
import { CloudInboxRow } from './CloudInboxRow.tsx'
import { hrefOfCloudChat } from './hrefOfCloudChat.ts'

/** One's bots and channels; with a query, those whose name holds it. */
export function CloudInbox({ query = '' }: { query?: string }) {
  const { chats } = useCloud()
  const path = usePath()
  const wanted = withoutCapitals(query)
  const shown = chats.filter(({ name }) => withoutCapitals(name).includes(wanted))
  if (!shown.length) return null

  // For the Tab key they are one stop, as the chats are.
  const open = shown.findIndex((chat) => hrefOfCloudChat(chat) === path)
  const stop = Math.max(0, open)
  return (
    <div className={css.list} role="list" onKeyDown={moveWithArrows}>
      {shown.map((chat, at) => (
        <div key={chat.id} role="listitem">
          <CloudInboxRow chat={chat} tabIndex={at === stop ? 0 : -1} />
        </div>
      ))}
    </div>
  )
}
