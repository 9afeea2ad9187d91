/*
 * Follows one sticker from the sender's panel to the receiver's restored file, with two people
 * from a shared test world and a real draft. Along the way it checks that a sticker takes the
 * reply but leaves the unfinished text, that sends don't overlap, and that a failure raises an
 * alert. The steps build on each other: the last counts prove that the refused and failed attempts
 * added no messages.
 */
import { readFile } from 'node:fs/promises'
import { expect, test } from 'vitest'

import { prepareStickerAttachment } from '../../media/stickers/index.ts'
import { varietyOf, type Message } from '../../messaging/index.ts'
import { createWorld, soon, soonEqual } from '../../messaging/journeys/world.ts'
import { createLayers } from '../layers.ts'
import { createDraft } from './draft.ts'
import { createStickers } from './stickers.ts'

const world = createWorld()
const STICKER = 'funny-drama-cat-judgment'
/**
 * Sticker addresses are paths from the folder that holds `src`, three levels up from here, so they
 * can be read from disk.
 */
const fileOf = (address = '') => readFile(new URL(`../../..${address}`, import.meta.url))

/** As the page does it; here nobody serves its files. */
async function prepare(stickerId: string) {
  // The attachment's path is swapped for an object URL with the same bytes, so the messenger can
  // load it without a server.
  const attachment = await prepareStickerAttachment(stickerId)
  const file = new Blob([new Uint8Array(await fileOf(attachment.localUri))])
  return { ...attachment, localUri: URL.createObjectURL(file) }
}

test('a sticker answers a message, arrives as one, and is among the recent ones', async () => {
  const [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  const { id } = await anna.startDirect(boris.userId)
  // Boris can open the conversation only once it has reached him.
  await soon(() => expect(boris.getConversation(id)).toBeTruthy())
  await Promise.all([anna.open(id), boris.open(id)])
  await boris.sendText(id, 'Кто доел торт?')
  await soonEqual(() => anna.texts(id), ['Кто доел торт?'])
  const [question] = anna.store.getState().messages[id]

  const alerts: string[] = []
  const draft = createDraft({ layers: createLayers() })
  const stickers = createStickers({
    conversationId: id,
    userId: anna.userId,
    messenger: anna,
    draft,
    prepare,
    playSendSound: () => {},
    isShown: () => true,
    showAlert: (title) => void alerts.push(title),
  })
  draft.reply(question)
  draft.type('Я ещё пишу', 3)
  // Not awaited yet: `send` sets sendingId before its first await, so the next line can already
  // see it.
  const sending = stickers.send(STICKER)
  expect(stickers.store.getState().sendingId).toBe(STICKER)
  await stickers.send(STICKER) // one at a time
  await sending
  // Only the reply is used up; the text being written stays.
  expect(draft.store.getState()).toMatchObject({ text: 'Я ещё пишу', replyTo: null })

  await soonEqual(() => boris.texts(id), ['Кто доел торт?', 'Стикер 🙄'])
  const received = boris.store.getState().messages[id][1]
  expect([varietyOf(received), received.replyToId]).toEqual(['sticker', question.id])
  const { message, release } = await boris.restoreConversationAttachment(id, received.id)
  // The bytes are fetched through Boris's own environment and compared with the file on disk, then
  // `release` gives the restored attachment back.
  const answer = await boris.person.environment.fetch(message.attachment?.localUri ?? '')
  const { localUri } = await prepareStickerAttachment(STICKER)
  expect(Buffer.from(await answer.arrayBuffer()).equals(await fileOf(localUri))).toBe(true)
  release()

  const recent = (messages: readonly Message[]) => stickers.recentOf(messages)
  expect(recent(anna.store.getState().messages[id])).toEqual([STICKER])
  // The same message under Boris's id doesn't count, as only stickers Anna sent are recent for
  // her.
  expect(recent([{ ...received, senderId: boris.userId }])).toEqual([])

  draft.edit(question)
  await stickers.send(STICKER) // not while a message is being changed
  draft.closeBanner()
  await stickers.send('motion-nobody-01')
  // Exactly one alert, for the sticker that could not be sent; the attempt during editing was
  // turned down silently. Two texts remain, the question and the first sticker.
  expect(alerts).toHaveLength(1)
  expect(anna.texts(id)).toHaveLength(2)
})
