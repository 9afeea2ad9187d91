// Anna at her window, and a friend without one: what he sends and gets is told in a line, not played on a screen.
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Resvg } from '@resvg/resvg-js'

import { sitDown } from '../src/messaging/journeys/world.ts'
import { createPerson } from '../src/messaging/testing/index.ts'
import { register, type World } from './world.ts'

export const ANNA = { login: 'anna2026', password: 'anna-password', name: 'Анна' }

export type Friendship = Awaited<ReturnType<typeof befriend>>

/** They have a chat, and nobody has written yet. */
export async function befriend(world: World) {
  const folder = mkdtempSync(join(tmpdir(), 'talvek-friend-'))
  const arrival = createPerson({ service: world.service, directory: folder, handle: 'friend' }).then(sitDown)
  const anna = await world.openPerson('anna', { env: { LANGUAGE: 'ru' } })
  await register(anna.page, ANNA)
  const friend = await arrival
  await friend.searchContacts(ANNA.login)
  const [{ id: annaId }] = friend.store.getState().contacts
  const { id: chat } = await friend.startDirect(annaId)
  return {
    anna,
    annaId,
    friend,
    chat,
    async end() {
      await friend.end()
      rmSync(folder, { recursive: true, force: true })
    },
  }
}

/** A photo as a PNG file: a white disc before one colour. */
export function drawPhoto(colour: string, width = 800, height = 600): Buffer {
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">
    <rect width="100%" height="100%" fill="${colour}"/><circle cx="50%" cy="50%" r="90" fill="white"/></svg>`
  return new Resvg(drawing).render().asPng()
}
