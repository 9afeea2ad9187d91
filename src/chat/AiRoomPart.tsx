import { useChat, useSlice } from './useChat.ts'

/** What an AI room shows of its own: below the chat's header, and above its composer. */
export function AiRoomPart({ name }: { name: 'Cards' | 'Status' }) {
  const opened = useSlice(useChat().aiRoom, (state) => state.opened)
  if (!opened) return null
  const Part = opened[name]
  return <Part room={opened.room} />
}
