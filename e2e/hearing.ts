// What calls really carry, asked of the connections themselves.
import type { Page } from 'playwright-core'
import { expect } from 'vitest'

type Kind = 'audio' | 'video'

/** From the next loading on. With `relayOnly` the page can't reach others directly, as behind a strict router. */
export const keepConnections = (page: Page, relayOnly = false) =>
  page.addInitScript((isHidden) => {
    const connections: RTCPeerConnection[] = []
    const Native = RTCPeerConnection
    globalThis.RTCPeerConnection = class extends Native {
      constructor(options?: RTCConfiguration) {
        super({ ...options, ...(isHidden && { iceTransportPolicy: 'relay' }) })
        connections.push(this)
      }
    }
    Object.assign(globalThis, { connections })
  }, relayOnly)

/** For each connection that was ever made: the sound and the pictures that came through it, as long as it stands. */
export const received = (page: Page, kind: Kind) =>
  page.evaluate(async (wanted) => {
    const { connections } = globalThis as unknown as { connections: RTCPeerConnection[] }
    return Promise.all(
      connections.map(async (connection) => {
        if (connection.connectionState !== 'connected') return 0
        const reports = [...(await connection.getStats()).values()]
        const { totalAudioEnergy = 0, framesDecoded = 0 } =
          reports.find((report) => report.type === 'inbound-rtp' && report.kind === wanted) ?? {}
        return Number(wanted === 'audio' ? totalAudioEnergy : framesDecoded)
      }),
    )
  }, kind)

/** Waits until so many others are heard or seen from now on, and nobody else. */
export async function hears(page: Page, others = 1, kind: Kind = 'audio') {
  const before = await received(page, kind)
  const present = async () =>
    (await received(page, kind)).filter((sum, index) => sum > (before[index] ?? 0)).length
  await expect.poll(present, { timeout: 30_000 }).toBe(others)
}
export const sees = (page: Page, others = 1) => hears(page, others, 'video')
