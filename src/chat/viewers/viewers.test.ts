/*
 * Checks who gives a borrowed file back, and that a video yields to a call. The stores for layers,
 * playing, viewers and documents are the real ones; the file loading and the alert are fakes. Each
 * test starts with new stores, and a file comes when the test calls `arrive`.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import type { Message } from '../../messaging/index.ts'
import { createLayers } from '../layers.ts'
import type { LentFile } from '../media/files.ts'
import { createPlaying } from '../media/playing.ts'
import { createDocuments } from './documents.ts'
import { createViewers } from './viewers.ts'

/**
 * As a PDF it isn't read as text, so `blob:file` is never fetched.
 */
const document = (id: string) =>
  ({
    id,
    attachment: { id, kind: 'document', mimeType: 'application/pdf', fileName: `${id}.pdf` },
  }) as Message

const release = vi.fn()
const showAlert = vi.fn()
let isShown: boolean
let arrive: () => void
let playing: ReturnType<typeof createPlaying>
let viewers: ReturnType<typeof createViewers>
let documents: ReturnType<typeof createDocuments>
beforeEach(() => {
  vi.clearAllMocks()
  isShown = true
  playing = createPlaying()
  viewers = createViewers({ layers: createLayers(), playing, showAlert })
  const take = (id: string) =>
    new Promise<LentFile>((resolve) => {
      // `press` calls `take` before its first wait, so `arrive` is already set when `press`
      // returns its promise.
      arrive = () => resolve({ message: document(id), uri: 'blob:file', soundtrackUri: undefined, release })
    })
  documents = createDocuments({ files: { take }, viewers, isShown: () => isShown })
})
const viewed = () => viewers.store.getState().viewed

test.each<[string, whileComing: () => unknown, afterwards: () => unknown]>([
  ['closed twice', () => {}, () => [viewers.close(), viewers.close()]],
  ['replaced by a photo', () => {}, () => viewers.open({ kind: 'photos', ids: ['a'], index: 0 })],
  ['no longer wanted when it comes', () => documents.press(document('a')), () => {}],
  ['late for a chat that was left', () => (isShown = false), () => {}],
])('a document that is %s gives its file back once', async (_, whileComing, afterwards) => {
  // Awaiting it here would hang, since the file comes with `arrive()` below.
  const opened = documents.press(document('a'))
  await whileComing()
  arrive()
  await opened
  afterwards()
  expect(viewed()?.kind).not.toBe('document')
  viewers.close()
  // In the first two cases the viewers' store releases the file when the document leaves it; in
  // the last two `documents` does so without opening a viewer. The `close` above would bring out a
  // second release.
  expect(release).toHaveBeenCalledOnce()
})

test('no film opens beside a call, and one that plays gives way to it', () => {
  const film = { kind: 'video', messageId: 'a' } as const
  viewers.open(film)
  // The film closes within this very call, through the subscription to `playing`, so the next line
  // needs no waiting.
  const hangUp = playing.waitFor('call')
  expect(viewed()).toBeNull()
  viewers.open(film)
  expect([viewed(), showAlert.mock.lastCall?.[0]]).toEqual([null, 'Идёт звонок'])
  hangUp()
  viewers.open(film)
  expect(viewed()).toBe(film)
})
