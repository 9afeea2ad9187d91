// Runs in the page, where a pause would be felt.
import { open, seal } from '../../src/messaging/crypto/envelopes.ts'
import { createSealer, ready, startPageWorker, TAG_BYTES } from '../../src/messaging/crypto/index.ts'

const BYTES = 100 * 1024 ** 2
const RUNS = 5

const key = new Uint8Array(32).fill(1)
const nonce = new Uint8Array(24).fill(2)
const aad = new Uint8Array(60).fill(3)

export type Figures = { times: number[]; pauses: number[]; onePass: number[] }

async function measure(): Promise<Figures> {
  await ready()
  const plain = new Uint8Array(BYTES).fill(7)
  const file = new Uint8Array(BYTES + TAG_BYTES).fill(7) // read with room for its tag, as the outbox does
  const sealer = createSealer({ startWorker: startPageWorker })
  const figures: Figures = { times: [], pauses: [], onePass: [] }
  for (let run = 0; run <= RUNS; run += 1) {
    const watch = watchPauses()
    let since = performance.now()
    await sealer.sealInPlace(file, key, nonce, aad)
    await sealer.decryptMediaBytes(file, key, nonce, aad)
    const time = performance.now() - since
    const pause = watch.longest()

    since = performance.now()
    open(seal(plain, key, nonce, aad), key, nonce, aad)
    if (run === 0) continue // it started the workers
    figures.times.push(time)
    figures.pauses.push(pause)
    figures.onePass.push(performance.now() - since)
  }
  sealer.stop()
  return figures
}

/** How long a message that the page sends itself ever has to wait. */
function watchPauses() {
  const { port1, port2 } = new MessageChannel()
  let last = performance.now()
  let longest = 0
  port1.onmessage = () => {
    const now = performance.now()
    longest = Math.max(longest, now - last)
    last = now
    port2.postMessage(null)
  }
  port2.postMessage(null)
  return {
    longest() {
      port1.close()
      return Math.max(longest, performance.now() - last)
    },
  }
}

Object.assign(globalThis, { measure })
