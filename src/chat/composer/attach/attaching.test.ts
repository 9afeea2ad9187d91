/*
 * Follows the address of one recorded file through everyone who may still need it: the recording,
 * the draft, a send under way and a failed message. Fake timers let the tidying run between the
 * steps, and the address must be revoked once, after the last of them is gone.
 */
import { expect, test, vi } from 'vitest'

import type { Attachment, Message } from '../../../messaging/index.ts'
import { createLayers } from '../../layers.ts'
import { createDraft } from '../draft.ts'
import { createAttaching } from './attaching.ts'

test('a file can be read for as long as somebody may send it, and is given up after that', async () => {
  vi.useFakeTimers()
  const freed = vi.spyOn(URL, 'revokeObjectURL').mockReturnValue()
  const layers = createLayers()
  const draft = createDraft({ layers })
  let messages: readonly Message[] = []
  const attaching = createAttaching({
    layers,
    draft,
    messenger: { foundation: null },
    messages: () => messages,
    hasAgents: () => false,
    isShown: () => true,
    showAlert: () => {},
  })
  // Six rounds of the 5-second tidying: a lent address that nobody holds would be revoked within
  // one such wait.
  const aWhile = () => vi.advanceTimersByTimeAsync(30_000)
  const localUri = 'blob:recorded'
  const attachment: Attachment = { id: '1', kind: 'audio', mimeType: 'audio/webm', localUri }

  const recording = new AbortController()
  attaching.lend(localUri, recording.signal)
  await aWhile() // it could not be sent, and waits
  draft.attach([attachment])
  recording.abort()
  await aWhile()
  const { letGo } = draft.take()
  await aWhile() // a large one is still being copied
  messages = [{ attachment } as Message]
  letGo()
  await aWhile() // it failed, and can be sent once more
  expect(freed).not.toHaveBeenCalled()

  messages = []
  await aWhile()
  expect(freed.mock.calls).toEqual([[localUri]])
  // With nothing lent any more, tidying doesn't set its timer again.
  expect(vi.getTimerCount()).toBe(0)
})
