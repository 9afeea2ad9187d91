import { applyKeystream } from './keystream.ts'

/** Worth the way to a worker and back, and short enough not to be felt when it is copied. */
export const PIECE_BYTES = 1024 * 1024

/** Each worker holds some ten megabytes: too much to keep between two photos. */
const IDLE_MS = 20_000

export type SealingJob = {
  id: number
  /** Comes back with the result in it: fresh memory costs more than the work. */
  piece: Uint8Array<ArrayBuffer>
  length: number
  offset: number
  key: Uint8Array
  nonce: Uint8Array
}
export type SealingReply = Pick<SealingJob, 'id' | 'piece'>

type SealingWorker = {
  post(job: SealingJob, transfer: ArrayBuffer[]): void
  stop(): void
}
/** Starts one worker: a web worker in a page, a thread in Node. */
export type StartSealingWorker = (on: {
  reply: (reply: SealingReply) => void
  failure: () => void
}) => SealingWorker

type Member = {
  worker: SealingWorker
  waiting: Map<number, (piece: Uint8Array<ArrayBuffer> | null) => void>
}

/** Ciphers one piece of a text where it stands. */
type ApplyPiece = (
  text: Uint8Array,
  offset: number,
  length: number,
  key: Uint8Array,
  nonce: Uint8Array,
) => Promise<void>

/** Spreads pieces over a few workers, which start with the first piece. */
export function createSealingPool({ start, size }: { start: StartSealingWorker; size: number }) {
  let members: Member[] | undefined
  const spare: Uint8Array<ArrayBuffer>[] = []
  let lastId = 0
  let idle: ReturnType<typeof setTimeout> | undefined

  function open(): Member {
    const waiting: Member['waiting'] = new Map()
    const member: Member = {
      waiting,
      worker: start({
        reply({ id, piece }) {
          waiting.get(id)?.(piece)
          waiting.delete(id)
        },
        failure() {
          members = members?.filter((other) => other !== member)
          release(member)
        },
      }),
    }
    return member
  }

  function release({ waiting }: Member) {
    for (const settle of waiting.values()) settle(null)
    waiting.clear()
  }

  function stop() {
    clearTimeout(idle)
    for (const member of members ?? []) {
      member.worker.stop()
      release(member)
    }
    members = undefined
    spare.length = 0
  }

  const apply: ApplyPiece = async (text, offset, length, key, nonce) => {
    clearTimeout(idle)
    idle = setTimeout(stop, IDLE_MS)
    members ??= Array.from({ length: size }, open)
    const [member] = members.toSorted((a, b) => a.waiting.size - b.waiting.size)
    if (member) {
      const id = ++lastId
      const piece = spare.pop() ?? new Uint8Array(PIECE_BYTES)
      piece.set(text.subarray(offset, offset + length))
      const done = new Promise<Uint8Array<ArrayBuffer> | null>((resolve) => member.waiting.set(id, resolve))
      member.worker.post({ id, piece, length, offset, key, nonce }, [piece.buffer])
      const result = await done
      if (result) {
        text.set(result.subarray(0, length), offset)
        spare.push(result)
        return
      }
    }
    applyKeystream(text.subarray(offset, offset + length), offset, key, nonce) // no worker left: this thread does it
  }

  return {
    apply,
    /** Pieces worth having under way at once: one being worked on and one on its way, for each worker. */
    width: size * 2,
    stop,
  }
}
