import { useChat, useSlice } from '../useChat.ts'

/** Emoji and stickers move as long as the list can be looked at: beside a menu or a panel, but not behind a call. */
export const usePicturesMove = () => useSlice(useChat().playing, ({ pictures }) => pictures)
