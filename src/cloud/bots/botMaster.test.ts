/*
 * Runs the bot master against a service made of one function and a queue of answers. Reads are
 * answered from `version` and `coffee`, while an action takes the next entry of `answers`, and an
 * Error found there is thrown. The tests change what the service says or whether the page is
 * visible between two actions, then look in the store for what was kept, shown or hidden.
 */
import { expect, test } from 'vitest'
import type { BotResult, CloudBot, CloudMethod } from '../../../supabase/functions/_cloud/contract.ts'
import type { CloudCall } from '../client/client.ts'
import { CloudError } from '../client/errors.ts'
import { createBotMaster } from './botMaster.ts'
import { commandsText, parseCommands } from './commands.ts'

const coffee: CloudBot = {
  id: 'coffee',
  name: 'Кофе',
  username: 'coffee_bot',
  description: 'Кофе по дороге',
  commands: [{ command: 'menu', description: 'Что сегодня варим' }],
  status: 'active',
  delivery_mode: 'polling',
}

/**
 * Opens the master and waits for a reload, so that a dialogue is in the store before a test
 * confirms: `confirm` takes its version from there.
 */
async function setUp() {
  let version = 1
  let visible = true
  let tell = () => {}
  const answers: (BotResult | Error)[] = []
  const asked: [CloudMethod, object][] = []
  const call: CloudCall = async (method, params) => {
    if (method === 'master.get') return { step: 'confirm', version, draft: { name: '', username: '' } }
    if (method === 'bots.list') return [coffee]
    asked.push([method, params])
    // With the queue empty an action gets {}, so there is no bot to merge and no token to show.
    const answer = answers.shift() ?? {}
    if (answer instanceof Error) throw answer
    return answer
  }
  const master = createBotMaster({
    call,
    appState: {
      isVisible: () => visible,
      observe: (listener) => {
        // Kept so that `see` can announce a change after it has set `visible`.
        tell = () => listener('focus')
        return () => {}
      },
    },
    refreshInbox: async () => {},
  })
  const close = master.open()
  await master.reload()
  return {
    master,
    close,
    answers,
    asked,
    shown: () => master.store.getState(),
    goOn: () => void (version += 1),
    see(isVisible: boolean) {
      visible = isVisible
      tell()
    },
  }
}

test('a token is seen only by who is there, and everybody else is told how to get another', async () => {
  const { master, close, answers, shown, see } = await setUp()
  answers.push({ bot: coffee, token: 'secret' })
  await master.confirm()
  expect([shown().token, shown().chosenId]).toEqual(['secret', 'coffee'])
  // The observer registered by `open` finds the page hidden and clears the token.
  see(false)
  expect(shown().token).toBeNull()

  // Arrives while nobody is looking, so the message takes its place and the token isn't kept for
  // later.
  answers.push({ token: 'second' })
  await master.renewToken()
  expect([shown().token, shown().error]).toEqual([null, expect.stringContaining('выпустите новый')])

  see(true)
  answers.push({ token: 'third' })
  await master.renewToken()
  expect(shown().token).toBe('third')
  close() // another screen lies over it
  expect(shown().token).toBeNull()
})

test('whoever answers a question that was answered elsewhere gets the next one', async () => {
  const { master, answers, shown, goOn, asked } = await setUp()
  // The service now stands at 2 while the store still holds 1, so the next confirmation carries an
  // old version.
  goOn()
  answers.push(new CloudError('STALE', 'Диалог уже продолжен'))
  await master.confirm()
  // The failure has already started a reload that nobody waits for. This one is awaited, and the
  // error has to outlast it.
  await master.reload()
  expect([shown().error, shown().dialogue?.version]).toEqual(['Диалог уже продолжен', 2])
  await master.confirm()
  expect(asked.at(-1)).toEqual(['master.action', { command: 'confirm', version: 2 }])
})

test('an action leaves alone what somebody has typed about something else', async () => {
  const { master, answers, shown } = await setUp()
  master.choose(coffee)
  master.type({ description: 'Новое описание', url: 'https://a.example', secret: 's' })
  // The id is that of the chosen bot, so its fields are merged: the description differs from the
  // one last read and therefore counts as typed.
  answers.push({ bot: { ...coffee, status: 'paused' } })
  await master.pause(true)
  expect(shown().fields.description).toBe('Новое описание')

  answers.push(new CloudError('INVALID', 'Адрес не отвечает'))
  await master.connect()
  expect(shown().fields).toMatchObject({ url: 'https://a.example', secret: 's' })
  // Now url and secret count as saved, so the address with the slash replaces the typed one and
  // the secret is emptied.
  answers.push({ bot: { ...coffee, webhook_url: 'https://a.example/' } })
  await master.connect()
  expect(shown().fields).toMatchObject({
    description: 'Новое описание',
    url: 'https://a.example/',
    secret: '',
  })
})

test('commands are written as people write them', () => {
  // The dash in "10–20" comes after the one that ended the command, so it stays in the
  // description.
  const text = '/menu – Что варим\n\n  repeat — Заказ 10–20 минут назад \nhelp\nopen - Часы работы'
  const commands = parseCommands(text)
  expect(commands).toEqual([
    { command: 'menu', description: 'Что варим' },
    { command: 'repeat', description: 'Заказ 10–20 минут назад' },
    { command: 'help', description: '' },
    { command: 'open', description: 'Часы работы' },
  ])
  // A bare command is written out as "help — " and read back with an empty description.
  expect(parseCommands(commandsText(commands))).toEqual(commands)
})
