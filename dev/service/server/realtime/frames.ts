export type Frame = {
  joinRef: string | null
  ref: string | null
  topic: string
  event: string
  payload: unknown
}

const BROADCAST = 3
const JSON_PAYLOAD = 1

/** Text frames are lists; what pages say to each other comes as bytes: lengths, the texts, the payload. */
export function readFrame(data: Buffer, binary: boolean): Frame | undefined {
  try {
    if (!binary) {
      const [joinRef, ref, topic, event, payload] = JSON.parse(data.toString())
      return typeof topic === 'string' ? { joinRef, ref, topic, event, payload } : undefined
    }
    if (data[0] !== BROADCAST || data[6] !== JSON_PAYLOAD) return undefined
    let at = 7
    const [joinRef, ref, topic, event] = [...data.subarray(1, 6)].map((length) =>
      data.toString('latin1', at, (at += length)),
    )
    const payload: unknown = JSON.parse(data.toString('utf8', at))
    return { joinRef: joinRef, ref: ref, topic: topic, event: 'broadcast', payload: { event, payload } }
  } catch {
    return undefined
  }
}

export const writeFrame = ({ joinRef, ref, topic, event, payload }: Frame) =>
  JSON.stringify([joinRef, ref, topic, event, payload])
