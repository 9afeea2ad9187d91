// What the picker offers. Each emoji has a picture of its own in the chat; no two categories share one.
export type EmojiCategory = {
  /**
   * Also the end of the translation key that names the tab, as in `emojiPicker.food`, and the
   * React key of tab and grid. A new id needs its translation.
   */
  id: 'faces' | 'people' | 'nature' | 'food' | 'travel' | 'activity' | 'objects' | 'symbols' | 'flags'
  /** Stands on the tab. */
  icon: string
  /**
   * Drawn in this order. Each serves as a React key, so none may come twice within a category.
   */
  emojis: readonly string[]
}

/**
 * Takes the emoji as one string with single spaces between them: '✅ ❌' gives two entries, while a
 * doubled or trailing space would add an empty one.
 */
const category = (id: EmojiCategory['id'], icon: string, emojis: string): EmojiCategory => ({
  id,
  icon,
  emojis: emojis.split(' '),
})

/**
 * The tabs follow this order, and the first category is open at the start.
 */
export const emojiCategories: readonly EmojiCategory[] = [
  category(
    'faces',
    '😀',
    '😀 😃 😄 😁 😆 😅 😂 🤣 🥹 😊 😇 🙂 🙃 😉 🫠 😌 😍 🥰 😘 😗 😙 😚 😋 😛 😜 😝 🤪 🤨 🧐 🤓 😎 🥸 🥳 🤩 😏 😒 🙄 😞 😔 😟 😕 🙁 ☹️ 😣 😖 😫 😩 🥺 😢 😭 😤 😠 😡 🤬 🤯 😳 🥵 🥶 😱 😨 😰 😥 🤗 🤔 🫡 🤭 🫢 🫣 🤫 🤐 😐 😑 😶 😬 😮 😯 😲 😴 🥱 🤤 😪 😮‍💨 😷 🤒 🤕 🤢 🤮 🤧 🥴 😵 😵‍💫 😈 💀 💩 🤡 👻 👽 🤖 😺 😹 😻 🙈 🙉 🙊 ❤️ 🩷 🧡 💛 💚 💙 🩵 💜 🖤 🩶 🤍 💔 ❤️‍🔥 ❤️‍🩹 💕 💖 💞 💋 💯 💤 🥲',
  ),
  category(
    'people',
    '👋',
    '👍 👎 👏 🙌 🤝 🙏 💪 👌 👋 ✋ ✌️ 🤞 🫶 🫰 🤘 🤙 👊 ✊ 👈 👉 👆 👇 ☝️ 🫵 👀 💅 🤦 🤷 🕺 💃 🏃 👩‍💻 👍🏻 👍🏼 👍🏽 👍🏾 👍🏿 🤦‍♀️ 🤦‍♂️ 🤷‍♀️ 🤷‍♂️',
  ),
  category(
    'nature',
    '🐻',
    '🐶 🐱 🐭 🐹 🐰 🦊 🐻 🐼 🐨 🦁 🐮 🐸 🐵 🐧 🐦 🦆 🦄 🐝 🦋 🐳 🌹 🌸 🌻 🌷 🌲 🌴 🍀 🍁 ☀️ 🌙 ⭐ 🌈 ☁️ ❄️ 🌧️ 🔥 ⚡ ✨ 🐷',
  ),
  category(
    'food',
    '🍎',
    '🍎 🍌 🍓 🍒 🍉 🍋 🥑 🍔 🍟 🍕 🌭 🥪 🍣 🍤 🍿 🍩 🍪 🎂 🍰 🍫 🍦 ☕ 🍵 🥤 🍺 🍻 🥂 🍷 🍾',
  ),
  category('travel', '🚗', '🚗 🚕 🚌 🚑 🚒 🚲 🛴 🏍️ 🚆 ✈️ 🚀 🛸 🚢 🏠 🏢 🏖️ 🏝️ 🏔️ 🌍 🌎 🌏'),
  category('activity', '⚽', '⚽ 🏀 🎾 🏐 🏓 🏊 🏋️ 🎯 🎮 🎲 🏆 🥇 🎉 🎊 🎈 🎁 🎄 🎃 🎆 🥊'),
  category('objects', '💡', '📱 💻 📷 🎥 🎧 🎵 🎤 📞 💡 🔑 🔒 💰 💸 💎 📚 ✏️ 📝 📅 ⏰ 💊 🛠️ 💵 💶 💷 💴'),
  category('symbols', '✅', '✅ ❌ ❗ ❓ ⚠️ 🚫 🔴 🟢 🔵 ⬆️ ⬇️ ➡️ ⬅️ ♻️ ♾️ 💬'),
  category('flags', '🏳️', '🇺🇦 🇪🇸 🇵🇱 🇩🇪 🇫🇷 🇮🇹 🇬🇧 🇺🇸 🇨🇦 🇵🇹 🇹🇷 🇲🇽 🇧🇷 🇬🇪 🇲🇩 🇷🇴 🏳️ 🏴 🏁 🏳️‍🌈'),
]
