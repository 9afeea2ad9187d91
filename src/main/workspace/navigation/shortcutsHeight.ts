// Bots and channels are known a moment after the chats are drawn. Their room is kept from the start, as high as last
// time, or every start would move the chats from under the pointer.
import { keyValue, storageKeys } from '../../../page/storage/index.ts'

const KEY = storageKeys.shortcutsHeight

let height = 0
void keyValue.get(KEY).then((stored) => (height = Number(stored)))

export const shortcutsHeight = () => height

export function rememberShortcutsHeight(now: number) {
  if (now === height) return
  height = now
  void keyValue.set(KEY, String(now))
}
