import css from './AiRoomCards.module.css'
import { useChat, useSlice } from './useChat.ts'

/** Between the messages and the composer of an AI room. */
export function AiRoomCards() {
  const opened = useSlice(useChat().aiRoom, (state) => state.opened)
  return opened && <opened.Cards room={opened.room} />
}

/** Below its header, as long as that isn't busy with something else. */
export function AiRoomStatus() {
  const { aiRoom, search, selection } = useChat()
  const opened = useSlice(aiRoom, (state) => state.opened)
  const isChoosing = useSlice(selection, ({ ids }) => ids.size > 0)
  const isSearching = useSlice(search, ({ open }) => open)
  if (!opened || isChoosing || isSearching) return null
  return (
    <div className={css.status} data-status>
      <opened.Status room={opened.room} />
    </div>
  )
}
