import { ChatSticker } from '../../../media/stickers/index.ts'
import { useReducedMotion } from '../../../ui/index.ts'
import { useChat, useSlice } from '../../useChat.ts'
import type { Body, BodyProps, FileMessage } from './body.ts'

export const sticker: Body = { frameOf: () => 'bare', View: Sticker }

function Sticker({ message }: BodyProps<FileMessage>) {
  const somethingMay = useSlice(useChat().playing, ({ videos, notes, voice }) => videos || notes || voice)
  const still = useReducedMotion()
  return <ChatSticker attachment={message.attachment} moving={somethingMay && !still} />
}
