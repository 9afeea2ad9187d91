/*
 * Holds the catalogue against the files on disk and against the rules for sticker attachments. A
 * sticker drawn again without its new size, a stray file or a repeated id makes these tests fail.
 */
import { readdirSync, statSync } from 'node:fs'
import { expect, test } from 'vitest'

import { isStickerAttachment } from '../../../messaging/index.ts'
import { attachmentOf } from '../sending.ts'
import { stickerById, stickerPacks } from './index.ts'

/**
 * The closing slash matters: relative addresses are resolved from inside this folder.
 */
const folder = new URL('../../../../assets/stickers/', import.meta.url)
/** The server of a test adds a question to addresses. */
const fileOf = (address: string) => address.split('?')[0]
const stickers = stickerPacks.flatMap((pack) => pack.stickers)

test('every sticker is a file of exactly the size that its message will state, and every file is a sticker', () => {
  // Brought to the form of the catalogue's addresses, with backslashes turned for Windows.
  const files = readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.webp'))
    .map((file) => `/assets/stickers/${file.replaceAll('\\', '/')}`)
  expect(stickers.flatMap(({ asset, poster }) => [fileOf(asset), fileOf(poster)]).toSorted()).toEqual(
    files.toSorted(),
  )
  // Two steps up from the sticker folder is the root that `/assets/stickers/…` starts from.
  const sizes = stickers.map(({ asset }) => statSync(new URL(`../..${fileOf(asset)}`, folder)).size)
  expect(stickers.map(({ size }) => size)).toEqual(sizes)
})

test('every sticker can be sent as one, and has an id of its own', () => {
  // A map keeps one entry for each id, so a repeated id would make it smaller than the list.
  expect(stickerById.size).toBe(stickers.length)
  expect(stickers.filter(({ id }) => !isStickerAttachment(attachmentOf(id)))).toEqual([])
  expect(() => attachmentOf('motion-nobody-01')).toThrow('sticker_not_found')
})
