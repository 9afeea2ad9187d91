import { withoutCapitals } from '../../messaging/index.ts'
import { useCloud } from '../CloudProvider.tsx'
import css from './CloudInbox.module.css'
import { CloudInboxRow } from './CloudInboxRow.tsx'

/** One's bots and channels; with a query, those whose name holds it. */
export function CloudInbox({ query = '' }: { query?: string }) {
  const { chats } = useCloud()
  const wanted = withoutCapitals(query)
  const shown = chats.filter(({ name }) => withoutCapitals(name).includes(wanted))
  if (!shown.length) return null

  return (
    <div className={css.list} role="list">
      {shown.map((chat) => (
        <div key={chat.id} role="listitem">
          <CloudInboxRow chat={chat} />
        </div>
      ))}
    </div>
  )
}
