import { applyKeystream } from './keystream.ts'

export type SealingJob = {
  id: number
  piece: Uint8Array
  offset: number
  key: Uint8Array
  nonce: Uint8Array
}
export type SealingReply = { id: number; piece: Uint8Array }

export type SealingWorker = {
  post(job: SealingJob, transfer: ArrayBuffer[]): void
  stop(): void
}
/** Starts one worker: a web worker in a page, a thread in Node. */
export type StartSealingWorker = (on: { reply(reply: SealingReply): void; failure(): void }) => SealingWorker

type Member = { worker: SealingWorker; waiting: Map<number, (piece: Uint8Array | null) => void> }

export type SealingPool = ReturnType<typeof createSealingPool>

/** Spreads pieces over a few workers, started with the first piece. Without any, this thread does the work. */
export function createSealingPool({ start, size }: { start: StartSealingWorker | undefined; size: number }) {
  let members: Member[] | undefined
  let lastId = 0

  function open(): Member[] {
    if (!start) return []
    return Array.from({ length: size }, () => {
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
            for (const settle of waiting.values()) settle(null)
            waiting.clear()
          },
        }),
      }
      return member
    })
  }

  return {
    /** Pieces worth having under way at once: one being worked on and one on its way, for each worker. */
    width: start ? size * 2 : 1,

    async apply(
      source: Uint8Array,
      offset: number,
      length: number,
      key: Uint8Array,
      nonce: Uint8Array,
    ): Promise<Uint8Array> {
      members ??= open()
      const [member] = members.toSorted((a, b) => a.waiting.size - b.waiting.size)
      if (member) {
        const id = ++lastId
        const piece = source.slice(offset, offset + length) // its own buffer, which moves to the worker
        const done = new Promise<Uint8Array | null>((resolve) => member.waiting.set(id, resolve))
        member.worker.post({ id, piece, offset, key, nonce }, [piece.buffer as ArrayBuffer])
        const result = await done
        if (result) return result
      }
      return applyKeystream(source.subarray(offset, offset + length), offset, key, nonce)
    },

    stop() {
      for (const { worker, waiting } of members ?? []) {
        worker.stop()
        for (const settle of waiting.values()) settle(null)
      }
      members = undefined
    },
  }
}
