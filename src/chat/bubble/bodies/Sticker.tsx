import { ChatSticker } from '../../../media/stickers/index.ts'
import { useReducedMotion } from '../../../ui/index.ts'
import { usePicturesMove } from '../../media/usePicturesMove.ts'
import type { Body, BodyProps, FileMessage } from './body.ts'

export const sticker: Body = { frameOf: () => 'bare', View: Sticker }

function Sticker({ message }: BodyProps<FileMessage>) {
  const mayMove = usePicturesMove()
  const still = useReducedMotion()
  return <ChatSticker attachment={message.attachment} moving={mayMove && !still} />
}
