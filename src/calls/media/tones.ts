// The ring of a call that comes in, and what a caller hears until somebody answers.

import type { CallTones } from './types.ts'

const TONES = {
  incoming: { hertz: [440, 480], burstMs: 850, periodMs: 2600 },
  outgoing: { hertz: [425], burstMs: 700, periodMs: 3000 },
}
const VOLUME = 0.055
/** A browser that wants a click first leaves the question open for ever; a call doesn't wait for its tone. */
const WAKE_MS = 300
const LONGEST_BURST_MS = 1000

type Kind = keyof typeof TONES

export function createCallTones(openContext: () => AudioContext): CallTones {
  let loop: { kind: Kind; timer?: ReturnType<typeof setTimeout> } | null = null
  let context: AudioContext | undefined
  let closing: ReturnType<typeof setTimeout> | undefined

  async function awake(): Promise<AudioContext | undefined> {
    try {
      context ??= openContext()
    } catch {
      return undefined // a computer without loudspeakers
    }
    const woken = context
    if (woken.state === 'suspended') {
      await Promise.race([
        woken.resume().catch(() => {}),
        new Promise((resolve) => setTimeout(resolve, WAKE_MS)),
      ])
    }
    return woken.state === 'running' ? woken : undefined
  }

  async function burst(mine: NonNullable<typeof loop>) {
    const { hertz, burstMs, periodMs } = TONES[mine.kind]
    mine.timer = setTimeout(() => void burst(mine), periodMs)
    const output = await awake()
    if (!output || loop !== mine) return
    const gain = output.createGain()
    gain.gain.value = VOLUME
    gain.connect(output.destination)
    for (const frequency of hertz) {
      const tone = output.createOscillator()
      tone.frequency.value = frequency
      tone.connect(gain)
      tone.start()
      tone.stop(output.currentTime + burstMs / 1000)
    }
    setTimeout(() => gain.disconnect(), burstMs)
  }

  function stop() {
    if (!loop) return
    clearTimeout(loop.timer)
    loop = null
    // An open context costs a few per cent of a core even in silence. The last burst may sound to its end.
    closing = setTimeout(() => {
      void context?.close().catch(() => {})
      context = undefined
    }, LONGEST_BURST_MS)
  }

  async function start(kind: Kind) {
    if (loop?.kind === kind) return
    stop()
    clearTimeout(closing)
    loop = { kind }
    await burst(loop)
  }

  return {
    startIncomingCallRingtone: () => start('incoming'),
    startOutgoingCallRingback: () => start('outgoing'),
    stopCallTones: stop,
  }
}
