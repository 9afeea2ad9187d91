// Records speech from the microphone into one file.
import { recordedVoiceDurationMs } from './length.ts'

const BITS_PER_SECOND = 64_000
/** Some recorders lose everything when they are stopped at once. */
const SHORTEST_MS = 320

/** Resolves when it records. */
export async function recordVoice({
  signal,
  longestMs,
  onStopped,
}: {
  /** Aborted, it throws away what it has. */
  signal: AbortSignal
  longestMs: number
  /** It goes no further: asked to, at its greatest length, or because the microphone was unplugged. */
  onStopped: () => void
}) {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: { channelCount: 1 } })
  const closeMicrophone = () => stream.getTracks().forEach((track) => track.stop())
  const pieces: Blob[] = []
  const ended = Promise.withResolvers<void>()
  let recorder: MediaRecorder
  try {
    signal.throwIfAborted()
    recorder = new MediaRecorder(stream, { audioBitsPerSecond: BITS_PER_SECOND })
    recorder.start()
  } catch (error) {
    closeMicrophone()
    throw error
  }

  const startedAt = performance.now()
  let durationMs = 0
  const elapsed = () => Math.min(longestMs, Math.round(performance.now() - startedAt))
  const stop = () => {
    if (recorder.state === 'inactive') return
    durationMs = elapsed()
    recorder.stop()
  }
  const full = setTimeout(stop, longestMs)
  recorder.addEventListener('dataavailable', ({ data }) => pieces.push(data))
  recorder.addEventListener('stop', () => {
    durationMs ||= elapsed()
    clearTimeout(full)
    closeMicrophone()
    ended.resolve()
    onStopped()
  })
  signal.addEventListener('abort', stop)

  return {
    stop,
    async finish(): Promise<{ file: Blob; durationMs: number }> {
      const missing = SHORTEST_MS - elapsed()
      if (missing > 0) await new Promise((resolve) => setTimeout(resolve, missing))
      stop()
      await ended.promise
      if (!pieces.some(({ size }) => size)) throw new Error('Запись не была создана')
      const file = new Blob(pieces, { type: recorder.mimeType || 'audio/webm' })
      return { file, durationMs: Math.min(longestMs, await recordedVoiceDurationMs(file, durationMs)) }
    },
  }
}
