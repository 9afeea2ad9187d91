// Records a video note from camera and microphone into one file.
import { VIDEO_NOTE_MAX_BYTES, VIDEO_NOTE_MAX_DURATION_MS } from '../../../messaging/index.ts'

const WANTED: MediaStreamConstraints = {
  audio: { echoCancellation: true, noiseSuppression: true },
  video: {
    facingMode: 'user',
    width: { ideal: 720 },
    height: { ideal: 720 },
    frameRate: { ideal: 24, max: 30 },
  },
}
/** Every computer plays the first; where it can't be written, the second is better than nothing. */
const TYPES = ['video/mp4;codecs=avc1.42E01E,mp4a.40.2', 'video/mp4']
const SLICE_MS = 250
/** Some recorders lose everything when they are stopped at once. */
const SHORTEST_MS = 350
/** The first pictures of many cameras are black. */
const WARM_UP_MS = 400
const CAMERA_MS = 10_000
const PICTURE_MS = 5_000
const ENDING_MS = 10_000

/** The type that notes are recorded in. Throws where there is none. */
export function noteType(): string {
  if (typeof MediaRecorder === 'undefined') throw new Error('Запись видео недоступна в этом браузере')
  const type = TYPES.find((one) => MediaRecorder.isTypeSupported(one))
  if (type) return type
  throw new Error('Для видеосообщений нужен браузер с записью MP4 (H.264). Используйте приложение Talvek.')
}

const close = (stream: MediaStream) => stream.getTracks().forEach((track) => track.stop())

/** Opens camera and microphone once, so that a browser asks for them now and not in the middle of a gesture. */
export async function tryCamera(): Promise<void> {
  close(await navigator.mediaDevices.getUserMedia(WANTED))
}

async function openCamera(signal: AbortSignal): Promise<MediaStream> {
  const opening = navigator.mediaDevices.getUserMedia(WANTED)
  try {
    return await soonEnough(opening, CAMERA_MS, 'Камера не готова. Попробуйте ещё раз.', signal)
  } catch (error) {
    void opening.then(close, () => {}) // it may still open for somebody who has gone
    throw error
  }
}

/** Until the camera really shows something. */
async function firstPicture(picture: HTMLVideoElement, signal: AbortSignal): Promise<void> {
  const since = performance.now()
  while (performance.now() - since < PICTURE_MS) {
    await new Promise((resolve) => setTimeout(resolve, 50))
    signal.throwIfAborted()
    const isThere = picture.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA && picture.videoWidth > 0
    if (isThere && performance.now() - since >= WARM_UP_MS) return
  }
  throw new Error('Камера не подготовила изображение. Повторите запись.')
}

function soonEnough<T>(work: Promise<T>, ms: number, otherwise: string, signal?: AbortSignal): Promise<T> {
  return new Promise((resolve, reject) => {
    const late = setTimeout(() => reject(new Error(otherwise)), ms)
    signal?.addEventListener('abort', () => reject(signal.reason as Error))
    work.then(resolve, reject).finally(() => clearTimeout(late))
  })
}

/** Resolves when it records. */
export async function recordNote({
  signal,
  show,
  onStopped,
}: {
  /** Aborted, it closes the camera and throws away what it has. */
  signal: AbortSignal
  /** What the camera sees, from the moment it is open. */
  show: (picture: HTMLVideoElement) => void
  /** It goes no further: at its greatest length, or because the camera was unplugged. */
  onStopped: () => void
}) {
  const mimeType = noteType()
  const stream = await openCamera(signal)
  const ended = Promise.withResolvers<void>()
  const pieces: Blob[] = []
  let recorder: MediaRecorder
  try {
    const picture = document.createElement('video')
    Object.assign(picture, {
      srcObject: stream,
      muted: true,
      playsInline: true,
      disablePictureInPicture: true,
    })
    show(picture)
    await picture.play()
    await firstPicture(picture, signal)
    const options: MediaRecorderOptions & { videoKeyFrameIntervalDuration: number } = {
      mimeType,
      videoBitsPerSecond: 1_200_000,
      audioBitsPerSecond: 64_000,
      videoKeyFrameIntervalDuration: 1000, // a slice ends at a key frame only
    }
    recorder = new MediaRecorder(stream, options)
    recorder.start(SLICE_MS)
  } catch (error) {
    close(stream)
    throw error
  }

  const startedAt = performance.now()
  const elapsed = () => Math.min(VIDEO_NOTE_MAX_DURATION_MS, Math.round(performance.now() - startedAt))
  let durationMs: number | undefined
  let [size, largest] = [0, 0]
  const stop = () => {
    durationMs ??= elapsed()
    if (recorder.state !== 'inactive') recorder.stop()
  }
  const full = setTimeout(stop, VIDEO_NOTE_MAX_DURATION_MS)
  recorder.addEventListener('dataavailable', ({ data }) => {
    pieces.push(data)
    size += data.size
    largest = Math.max(largest, data.size)
    // One more piece comes after the stop, and it has to fit.
    if (size + 2 * largest > VIDEO_NOTE_MAX_BYTES) stop()
  })
  recorder.addEventListener('error', () => ended.reject(new Error('Камера прервала запись')))
  recorder.addEventListener('stop', () => {
    durationMs ??= elapsed()
    ended.resolve()
  })
  const end = () => {
    clearTimeout(full)
    close(stream)
    if (!signal.aborted) onStopped()
  }
  ended.promise.then(end, end)
  signal.addEventListener('abort', stop)

  return {
    async finish(): Promise<{ file: Blob; durationMs: number }> {
      const asked = (durationMs ??= elapsed())
      if (asked < SHORTEST_MS) await new Promise((resolve) => setTimeout(resolve, SHORTEST_MS - asked))
      stop()
      await soonEnough(ended.promise, ENDING_MS, 'Камера не завершила запись. Попробуйте ещё раз.')
      const file = new Blob(pieces, { type: mimeType.split(';')[0] })
      if (file.size && file.size <= VIDEO_NOTE_MAX_BYTES) return { file, durationMs: asked }
      throw new Error('Не удалось подготовить видеосообщение')
    },
  }
}
