/*
 * Draws a sticker without a bubble and guesses its height from its frame plus the room for the
 * time.
 */
import { ChatSticker, stickerFrame } from '../../../media/stickers/index.ts'
import { useReducedMotion } from '../../../ui/index.ts'
import { usePicturesMove } from '../../media/usePicturesMove.ts'
import type { Body, BodyProps, FileMessage } from './body.ts'

/** The time stands below. */
const FOOT_PX = 24

/**
 * No `press` is given, so a press opens the menu.
 */
export const sticker: Body = {
  frameOf: () => 'bare',
  View: Sticker,
  guess: ({ attachment }) => stickerFrame(attachment?.width, attachment?.height).height + FOOT_PX,
}

function Sticker({ message }: BodyProps<FileMessage>) {
  const mayMove = usePicturesMove()
  const still = useReducedMotion()
  // Both have to agree: pictures may move now, and reduced motion isn't asked for.
  return <ChatSticker attachment={message.attachment} moving={mayMove && !still} />
}
