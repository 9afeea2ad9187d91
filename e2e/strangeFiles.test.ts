// What an altered client may send: files that are none, and records that lie about them. Each stands in the chat as
// something that people understand, and the chat goes on, also after a restart.
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'

import { encryptMessage } from '../src/messaging/crypto/index.ts'
import type { AttachmentKind } from '../src/messaging/index.ts'
import { sitDown, type Somebody } from '../src/messaging/journeys/world.ts'
import { createPerson } from '../src/messaging/testing/index.ts'
import { takePicture } from './pictures.ts'
import { openWorld, register, type World } from './world.ts'

/**
 * The texts expected below are Russian, so the window must not take its language from the
 * computer.
 */
const RUSSIAN = { env: { LANGUAGE: 'ru' } }
const PATIENCE = { timeout: 30_000 }

const folder = mkdtempSync(join(tmpdir(), 'talvek-strange-'))
let world: World
let anna: Awaited<ReturnType<World['openPerson']>>
let stranger: Somebody
let chat: string

beforeAll(async () => {
  world = await openWorld()
  const directory = join(folder, 'stranger')
  // Runs while the window opens, to save time. It is awaited before the search, which in turn
  // needs anna to be registered.
  const arrival = createPerson({ service: world.service, directory, handle: 'stranger' }).then(sitDown)
  anna = await world.openPerson('anna', RUSSIAN)
  await register(anna.page, { login: 'anna2026', password: 'anna-password', name: 'Анна' })
  stranger = await arrival
  await stranger.searchContacts('anna2026')
  chat = (await stranger.startDirect(stranger.store.getState().contacts[0].id)).id
})
afterAll(async () => {
  await stranger.end()
  await world.close()
  rmSync(folder, { recursive: true, force: true })
})

/** Past all that our own page checks. Without a body the message names a file that was never sent. */
async function send(kind: AttachmentKind, claims: object, body?: string) {
  const { keys, media, sealer, service } = stranger.foundation
  const key = (await keys.resolveConversationKey(chat, stranger.userId))!
  const id = crypto.randomUUID()
  // The claims come last, so they may also replace the type and the label.
  const record = { type: 'attachment', label: 'Файл', ...claims }
  // Sealed with the chat's real key and bound to this chat and message, so the lie is opened like
  // an honest record and has to be dealt with after that.
  const envelope = encryptMessage(JSON.stringify(record), key, { conversationId: chat, messageId: id })
  // Without a body this seals zero bytes, which still yields the nonce and the additional data
  // that the message below needs.
  const sealed = await sealer.encryptBytesRawAsync(new TextEncoder().encode(body), key, `${chat}:${id}`)
  if (body) {
    // The service is told the true size of what is uploaded; the lies stay inside the sealed
    // record.
    const byteSize = sealed.ciphertext.length
    const place = { conversationId: chat, messageId: id, mediaKind: kind, byteSize }
    const plan = await media.prepareAttachmentUpload(place)
    await media.uploadPreparedMedia(plan, sealed.ciphertext, 'application/octet-stream')
    await media.completeMediaUpload(plan.path)
  }
  // Written after the upload, so the file is there when anna hears of the message. Without a body
  // the path leads to nothing.
  await service!.writes.insertEncryptedMessage({
    id,
    conversationId: chat,
    senderId: stranger.userId,
    kind,
    envelope,
    attachmentPath: `${chat}/${id}`,
    attachmentNonce: sealed.nonce,
    attachmentAad: sealed.aad,
  })
  return id
}

/**
 * Would leave a mark on the topmost window if the page ever ran it, and the test looks for that
 * mark.
 */
const script = '<script>top.isTaken = true</script>'
const png = { mimeType: 'image/png' }
/**
 * Fresh ids that belong to no message, so the album points at neighbours nobody can find.
 */
const others = [1, 2].map(() => ({ messageId: crypto.randomUUID(), width: 4, height: 3 }))
const sticker = { version: 1, packId: 'a', stickerId: 'b', emoji: '', animated: true }

const strange: Record<string, [...Parameters<typeof send>, shown: string]> = {
  'a photo that is none': ['image', png, 'words', 'Фото недоступно'],
  'a page as a photo': ['image', { mimeType: 'text/html' }, script, 'Фото недоступно'],
  'a type that would be a header': ['image', { mimeType: 'image/png\r\nA: b' }, 'x', 'Фото недоступно'],
  'a photo that was never sent': ['image', png, undefined, 'Фото недоступно'],
  'a photo of another size': ['image', { ...png, size: 7 }, 'words', 'Фото недоступно'],
  'a photo without any size': ['image', { ...png, size: 0, width: 0, height: 0 }, 'words', 'Фото недоступно'],
  'a photo as wide as nothing is': [
    'image',
    { ...png, width: 1e308, height: 1e-308 },
    'x',
    'Фото недоступно',
  ],
  'an album of what never was': [
    'image',
    { ...png, album: { id: crypto.randomUUID(), index: 0, items: others } },
    'x',
    'Фото недоступно',
  ],
  'a sticker that was never sent': ['image', { ...png, sticker }, undefined, 'Стикер недоступен'],
  'a voice without end': ['audio', { mimeType: 'audio/webm', durationMs: 1e308 }, 'x', '0:00'],
  'a note without end': [
    'video',
    { mimeType: 'video/mp4', durationMs: 1e308, videoNote: { version: 1 } },
    'x',
    '0:00',
  ],
  'a file without end': [
    'document',
    { mimeType: 'text/html', fileName: 'photo\u202egpj.html', size: 1e308 },
    script,
    'photogpj.html\nОткрыть файл',
  ],
}

test('what a stranger makes up is shown as what it is, and the chat goes on', async () => {
  const ids = new Map<string, string>()
  // Sent one after another, and the ids are kept by name so that each row can be found later.
  for (const [name, [kind, claims, body]] of Object.entries(strange))
    ids.set(name, await send(kind, claims, body))

  // The second round runs in a window opened after the restart. Its words differ, so the wait
  // cannot be met by the message of the first.
  for (const words of ['ещё здесь', 'и после нового начала']) {
    await stranger.sendText(chat, words)
    // A new message from the stranger must still arrive and open the chat, which shows that the
    // strange ones before it did not stop it.
    await anna.page.getByTestId('desktop-conversation-sidebar').getByText(words).click()
    await anna.page.getByRole('article').getByText(words).waitFor()
    for (const [name, [, , , shown]] of Object.entries(strange)) {
      const row = anna.page.locator(`[data-message="${ids.get(name)}"]`)
      await row.scrollIntoViewIfNeeded()
      // The row may hold other text besides, and the name tells which case failed.
      await expect.poll(() => row.innerText(), { ...PATIENCE, message: name }).toContain(shown)
    }
    await takePicture(anna.page, words)
    // Asked before quitting, because the mark would vanish with the page.
    expect(await anna.page.evaluate(() => 'isTaken' in globalThis)).toBe(false)
    await anna.quit()
    // Put into the shared variable, so that the next round speaks to the new window.
    anna = await world.openPerson('anna', RUSSIAN)
  }
})
