import { useChat, useSlice } from './useChat.ts'

/** Between the messages and the composer of an AI room. */
export function AiRoomCards() {
  const opened = useSlice(useChat().aiRoom, (state) => state.opened)
  return opened && <opened.Cards room={opened.room} />
}
