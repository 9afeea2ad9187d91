// Where each emoji's pictures are. Loaded with the first emoji that is drawn; the pictures stay files of their own.
import { emojiKey } from './keys.ts'
import type { Motion } from './motions.ts'

export type Artwork = {
  still: string
  /** The whole of one play. Where there is none, the still picture is moved. */
  moving: string | undefined
  motion: Motion
}

const files = import.meta.glob<string>('../../../assets/emoji/*.webp', {
  eager: true,
  import: 'default',
  query: '?url&no-inline',
})
const fileOf = (name: string): string | undefined => files[`../../../assets/emoji/${name}.webp`]

/** All others sway. */
const motions: Partial<Record<Motion, string>> = {
  bounce: '🍌 🍟 🥪 🍣 🍤 🍰 🍫 🥤 🏐 🥊 🎮 🍎 🍓 🍒 🍉 🍋 🥑 🍔 🍕 🌭 🍿 🍩 🍪 🍦 ⚽ 🏀 🎾 🏓 🎯 🎲 🎁 🎊',
  float: '🏔 🏖 🏝 🏢 🚆 🛴 🚲 🏠 🌍 🌎 🌏 🎈 💸 💬',
  pulse: '🚫 ⬆ ➡ ⬇ ⬅ ♻ 🔴 🟢 🔵 🩷 🩵 🩶 💋 ✨ 🎆 💡 💎 ✅ ❌ ❗ ❓ ⚠ ♾',
}
const motionOf = new Map(
  Object.entries(motions).flatMap(([motion, emojis]) =>
    emojis.split(' ').map((emoji) => [emojiKey(emoji), motion as Motion]),
  ),
)

export function artworkOf(emoji: string): Artwork | undefined {
  const key = emojiKey(emoji)
  const still = fileOf(`${key}-still`)
  return still ? { still, moving: fileOf(key), motion: motionOf.get(key) ?? 'sway' } : undefined
}
