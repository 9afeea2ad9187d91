// Screens are handed keys: a stream itself would make every copy of a call's state hold on to a camera.
const streams = new Map<string, MediaStream>()
let made = 0

export function registerCallVideoStream(stream: MediaStream): string {
  made += 1
  const key = `call-video-${made}`
  streams.set(key, stream)
  return key
}

export const getCallVideoStream = (key: string | null | undefined) => (key ? streams.get(key) : undefined)

export function releaseCallVideoStream(key: string | null | undefined) {
  if (key) streams.delete(key)
}
