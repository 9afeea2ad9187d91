// A bot in one file: it repeats what people write to it, and tells the time at the press of a button.
//
//   TALVEK_API=http://127.0.0.1:54880 TALVEK_BOT_TOKEN=talvek_bot_… node bot.js

const { TALVEK_API, TALVEK_BOT_TOKEN } = process.env
if (!TALVEK_API || !TALVEK_BOT_TOKEN) throw new Error('Set TALVEK_API and TALVEK_BOT_TOKEN.')

const menu = { inline_keyboard: [[{ text: 'Который час?', callback_data: 'time' }]] }

async function answer({ type, chat_id, message, callback_query_id }) {
  if (type === 'started') await ask('sendMessage', { chat_id, text: 'Здравствуйте! Напишите мне.' })
  if (type === 'message')
    await ask('sendMessage', { chat_id, text: `Вы написали: ${message.text}`, reply_markup: menu })
  if (type === 'callback')
    await ask('callback.answer', { callback_query_id, text: new Date().toLocaleTimeString('ru') })
}

async function ask(method, params) {
  const response = await fetch(`${TALVEK_API}/v1/bot/${method}`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${TALVEK_BOT_TOKEN}`, 'Content-Type': 'application/json' },
    body: JSON.stringify(params),
  }).catch(() => undefined)
  // the service is away for a moment: ask again
  if (!response || response.status >= 500) {
    await new Promise((resolve) => setTimeout(resolve, 1_000))
    return ask(method, params)
  }
  const { ok, result, error } = await response.json()
  if (!ok) throw new Error(error.message)
  return result
}

// Naming the last update in the next question confirms it. What wasn't confirmed comes again, also after a crash.
for (let after = 0; ;) {
  for (const update of await ask('updates', { after, wait: 25 })) {
    // a person may have blocked the bot meanwhile
    await answer(update).catch((error) => console.error(error.message))
    after = update.id
  }
}
