/*
 * Runs the example bot as a separate process and follows it through a crash, a talk and the loss
 * of its token. The first process reaches the service through a proxy that swallows its answer,
 * and is killed while it waits. A second one, connected directly, must then answer what the first
 * had heard.
 */
import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { text } from 'node:stream/consumers'
import { fileURLToPath } from 'node:url'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { type Service, startService } from '../index.ts'
import { ask, makeBot, visitor } from './cloudPeople.ts'

let service: Service
beforeAll(async () => void (service = await startService()))
afterAll(() => service.close())

/**
 * Killed after the test even if an expectation failed, so no program outlives it.
 */
const programs: ChildProcess[] = []
afterEach(() => programs.forEach((program) => program.kill('SIGKILL')))

function run(api: string, token: string) {
  // The environment is replaced, not extended, so the program gets only these two settings. It is
  // started by the full path of the running Node and needs no PATH.
  const path = fileURLToPath(new URL('../../../examples/bot.js', import.meta.url))
  const env = { TALVEK_API: api, TALVEK_BOT_TOKEN: token }
  const program = spawn(process.execPath, [path], { env, stdio: 'pipe' })
  programs.push(program)
  return program
}

test('the example answers what it heard before it was killed, and ends with its token', async () => {
  const [anna, boris] = await Promise.all([visitor(service, 'anna'), visitor(service, 'boris')])
  const { id: bot_id, token } = await makeBot(anna, 'example_bot')
  const { id: chat_id } = await ask(boris, 'start', { bot_id })
  const said = async () => (await ask(boris, 'history', { chat_id })).map((message) => message.text)

  // a road on which answers get lost: the program has heard, and doesn't come to confirm
  let heard = () => {}
  const road = createServer(async (request, response) => {
    const { url = '', method, headers } = request
    // Neither passed on nor answered, so the program is left waiting until it is killed.
    if (url.endsWith('sendMessage')) return heard()
    const body = await text(request)
    const answer = await fetch(service.url + url, {
      method,
      body,
      headers: { authorization: headers.authorization! },
    })
    response.end(await answer.text())
  })
  await once(road.listen(0, '127.0.0.1'), 'listening')
  // A promise runs its function at once, so heard is already replaced when the program starts on
  // the next line.
  const hears = new Promise<void>((resolve) => (heard = resolve))
  const killed = run(`http://127.0.0.1:${(road.address() as AddressInfo).port}`, token)
  await hears
  killed.kill('SIGKILL')
  // Nothing has reached the chat, so the greeting that follows can only come from the second
  // program.
  expect(await said()).toEqual([])

  const program = run(service.url, token)
  await vi.waitFor(async () => expect(await said()).toEqual(['Здравствуйте! Напишите мне.']), 10_000)
  await ask(boris, 'sendMessage', { chat_id, text: 'Привет', entities: [] })
  await vi.waitFor(async () => expect((await said()).at(-1)).toBe('Вы написали: Привет'), 10_000)
  const [message] = (await ask(boris, 'history', { chat_id })).slice(-1)
  // Presses the button on the bot's latest message; what comes back identifies the press when its
  // result is asked for.
  const press = await ask(boris, 'callback', { chat_id, message_id: message.id, data: 'time' })
  await vi.waitFor(
    async () =>
      expect(await ask(boris, 'callback.result', { chat_id, ...press })).toMatchObject({
        text: expect.stringMatching(/^\d+:\d\d/),
      }),
    10_000,
  )
  // Listening begins before the token changes, so a quick exit isn't missed. Code 1 without a
  // signal means the program ended by itself.
  const ended = once(program, 'exit')
  await ask(anna, 'bots.rotateToken', { bot_id })
  expect(await ended).toEqual([1, null])

  road.closeAllConnections()
  road.close()
})
