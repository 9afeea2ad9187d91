/**
 * Lists emoji split at single spaces, the quick ones first.
 */
export const quickReactions = '😄 ❤️ 🙏 🔥 👍 😭 🤔'.split(' ')

const more =
  '😂 😍 🥰 😘 😊 😁 😅 🤣 🙂 😉 😎 🥳 🤩 😮 😱 🥺 😢 😡 🤬 😴 🤢 🤮 🤯 🤗 🙈 👏 🙌 🤝 👌 ✌️ 🤞 💪 ' +
  '👎 💯 ⚡ 🎉 🎂 🏆 💔 💩 👀 🤡 👻 🎃 💋 🌹 🍾 🎄 🐳'

export const allReactions = [...quickReactions, ...more.split(' ')]
