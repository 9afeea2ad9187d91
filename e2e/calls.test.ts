// Two people call each other in real windows, with the camera and microphone that every machine has here.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { openTalk } from './talk.ts'
import { openWorld, type World } from './world.ts'

let world: World
let anna: Page
let boris: Page
let borisWindow: Awaited<ReturnType<typeof openTalk>>[1]
beforeAll(async () => {
  world = await openWorld()
  const windows = await openTalk(world)
  ;[anna, boris] = windows.map(({ page }) => page)
  borisWindow = windows[1]
  await anna.locator('textarea:focus').fill('Позвоню?')
  await anna.keyboard.press('Enter')
  await boris.getByText('Позвоню?').first().waitFor()
  await Promise.all([anna, boris].map(keepConnections))
})
afterAll(() => world.close())

/** The page's connections, so that one can ask them what really arrives. */
async function keepConnections(page: Page) {
  await page.addInitScript(() => {
    const connections: RTCPeerConnection[] = []
    const Native = RTCPeerConnection
    globalThis.RTCPeerConnection = class extends Native {
      constructor(...options: ConstructorParameters<typeof Native>) {
        super(...options)
        connections.push(this)
      }
    }
    Object.assign(globalThis, { connections })
  })
  await page.reload()
  await page.locator('textarea').waitFor()
}

/** Packets that have come in through connections that still stand, by kind. */
const received = (page: Page) =>
  page.evaluate(async () => {
    const { connections } = globalThis as unknown as { connections: RTCPeerConnection[] }
    const sum = { audio: 0, video: 0 }
    for (const connection of connections) {
      if (connection.connectionState !== 'connected') continue
      for (const [, report] of await connection.getStats())
        if (report.type === 'inbound-rtp') sum[report.kind as 'audio'] += report.packetsReceived
    }
    return sum
  })

async function hears(page: Page, kind: 'audio' | 'video' = 'audio') {
  const before = (await received(page))[kind]
  await expect
    .poll(async () => (await received(page))[kind], { timeout: 30_000 })
    .toBeGreaterThan(before + 10)
}

test('one calls, the other answers, both hear each other, also after a reload; hanging up ends it for both', async () => {
  await anna.getByRole('button', { name: 'Начать аудиозвонок' }).click()
  await boris.getByRole('button', { name: 'Принять' }).click()
  await Promise.all([hears(anna), hears(boris)])

  await anna.getByRole('button', { name: 'Вернуться в чат' }).click()
  await anna.locator('textarea').fill('Слышно?')
  await anna.keyboard.press('Enter')
  await anna.getByRole('feed').getByText('Слышно?').waitFor()

  await boris.reload()
  await Promise.all([hears(anna), hears(boris)])

  await boris.getByRole('button', { name: 'Завершить' }).click()
  for (const page of [anna, boris])
    await page
      .getByRole('feed')
      .getByText(/звонок/i)
      .first()
      .waitFor()
  await expect.poll(() => received(anna), { timeout: 20_000 }).toEqual({ audio: 0, video: 0 })
})

test('a video call shows each the other', async () => {
  await boris.getByRole('button', { name: 'Начать видеозвонок' }).click()
  await anna.getByRole('button', { name: 'Принять' }).click()
  await Promise.all([hears(anna, 'video'), hears(boris, 'video')])
  await anna.getByRole('button', { name: 'Завершить' }).click()
  await boris.getByRole('button', { name: 'Завершить' }).waitFor({ state: 'detached' })
})

test('a hidden window tells who calls and who was missed; they are called back from the list of calls', async () => {
  const notices = async () => (await borisWindow.notices()).map(({ title, body }) => `${title}: ${body}`)
  const told = (notice: string) => expect.poll(notices, { timeout: 20_000 }).toEqual([notice])
  await borisWindow.close()
  await anna.getByRole('button', { name: 'Начать аудиозвонок' }).click()
  await told('Анна: Входящий аудиозвонок')
  await anna.getByRole('button', { name: 'Завершить' }).click()
  await told('Talvek: Пропущенный звонок')
  await borisWindow.clickNotice(0)

  await boris.getByRole('button', { name: 'Звонки', exact: true }).click()
  await boris.getByRole('button', { name: 'Перезвонить: Анна' }).first().click()
  await anna.getByRole('button', { name: 'Отклонить' }).click()
  await boris.getByText('Звонок отклонён').first().waitFor()
})
