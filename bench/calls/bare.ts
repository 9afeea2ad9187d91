// Calls without anything around them: pages that hand each other their descriptions directly.
import type { Page } from 'playwright-core'

/**
 * A message between two pages carries either a session description or one network candidate;
 * `hear` tells them apart by the key.
 */
type Word = { description: RTCSessionDescriptionInit } | { candidate: RTCIceCandidateInit }

/** In the page. */
declare const bare: {
  offer: (to: string) => Promise<void>
  /** What the others said is heard from now on. */
  accept: () => Promise<number>
  take: (from: string, word: Word) => void
  close: () => void
}

/**
 * The function runs inside the page and sees nothing of this module, so the name travels as an
 * argument.
 */
export const bareOffer = (page: Page, to: string) => page.evaluate((name) => bare.offer(name), to)
export const bareAccept = (page: Page) => page.evaluate(() => bare.accept())
export const bareClose = (page: Page) => page.evaluate(() => bare.close())

/** Gives each page a way to all the others, by name. */
export async function joinBare(pages: Readonly<Record<string, Page>>) {
  for (const [name, page] of Object.entries(pages)) {
    // A word from one page goes through this process into the page it names. The sender's name is
    // filled in here and tells the receiver which line it belongs to.
    await page.exposeBinding('hand', (_, to: string, word: Word) =>
      pages[to].evaluate(([from, said]) => bare.take(from, said), [name, word] as const),
    )
    // The function is sent as text, so it may use nothing from this module except types.
    await page.evaluate(prepare)
  }
}

declare const hand: (to: string, word: Word) => Promise<void>

function prepare() {
  const lines = new Map<string, RTCPeerConnection>()
  let microphone: Promise<MediaStream> | undefined
  // Holds back the words of unknown callers until `accept`.
  let accepted = Promise.withResolvers<void>()

  // The promise is kept, not the stream, so calls that overlap share one request for the
  // microphone.
  const openMicrophone = () =>
    (microphone ??= navigator.mediaDevices.getUserMedia({
      audio: { autoGainControl: true, echoCancellation: true, noiseSuppression: true },
    }))

  // The microphone is awaited before the lookup. From there to `lines.set` nothing is awaited, so
  // two calls for one peer cannot make two connections.
  async function lineTo(peer: string) {
    const local = await openMicrophone()
    const known = lines.get(peer)
    if (known) return known
    const line = new RTCPeerConnection()
    lines.set(peer, line)
    for (const track of local.getTracks()) line.addTrack(track, local)
    line.addEventListener('icecandidate', ({ candidate }) => {
      // An empty candidate marks the end of the search and is not passed on.
      if (candidate) void hand(peer, { candidate: candidate.toJSON() })
    })
    line.addEventListener('track', ({ streams: [stream] }) => {
      const output = new Audio()
      output.srcObject = stream
      void output.play()
    })
    return line
  }

  async function describe(peer: string, line: RTCPeerConnection) {
    // Without an argument the browser makes an offer or an answer, whichever the state of the
    // connection asks for.
    await line.setLocalDescription()
    void hand(peer, { description: line.localDescription!.toJSON() })
  }

  let last: Promise<unknown> = Promise.resolve()
  async function hear(peer: string, word: Word) {
    // Whoever made the offer has a line already and passes. The one called stops here until
    // `accept`, and later words wait behind this one.
    if (!lines.has(peer)) await accepted.promise
    const line = await lineTo(peer)
    if ('candidate' in word) return line.addIceCandidate(word.candidate)
    await line.setRemoteDescription(word.description)
    // An answer needs no reply; describing again would start another round.
    if (word.description.type === 'offer') await describe(peer, line)
  }

  Object.assign(globalThis, {
    bare: {
      offer: async (peer: string) => describe(peer, await lineTo(peer)),
      async accept() {
        // Taken before the gate opens, so the work released by it counts into the measured time.
        const now = performance.timeOrigin + performance.now()
        accepted.resolve()
        return now
      },
      // Words are handled one by one in the order they came, so a candidate does not overtake the
      // description before it. The sender gets no promise to wait for.
      take: (peer: string, word: Word) => void (last = last.then(() => hear(peer, word))),
      async close() {
        for (const line of lines.values()) line.close()
        lines.clear()
        const local = await microphone
        for (const track of local?.getTracks() ?? []) track.stop()
        microphone = undefined
        // A fresh gate, so that the next call has to be accepted again.
        accepted = Promise.withResolvers()
      },
    } satisfies typeof bare,
  })
}
