export type Frame = {
  joinRef: string | null
  ref: string | null
  topic: string
  event: string
  payload: unknown
}

const BROADCAST = 3
const JSON_PAYLOAD = 1
const LONGEST_NAME = 200

/** Names are kept as long as a page listens, and go out with each change. */
const areNames = (texts: unknown[]) =>
  texts.every((text) => text === null || (typeof text === 'string' && text.length <= LONGEST_NAME))

/** Text frames are lists; what pages say to each other comes as bytes: lengths, the texts, the payload. */
export function readFrame(data: Buffer, binary: boolean): Frame | undefined {
  try {
    if (!binary) {
      const [joinRef, ref, topic, event, payload] = JSON.parse(data.toString())
      return topic && areNames([joinRef, ref, topic, event])
        ? { joinRef, ref, topic, event, payload }
        : undefined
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
