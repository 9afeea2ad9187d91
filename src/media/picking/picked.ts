// Makes attachments of files that somebody chose or pasted. What can't be shown is refused here, not at the receiver's.
import {
  FILE_CHUNKS,
  fileMimeType,
  inferMediaMimeType,
  textDocumentType,
  validateAttachment,
  type Attachment,
} from '../../messaging/index.ts'

/**
 * Longest wait, in milliseconds, for a chosen film to show its first frame. A file that neither
 * loads nor fails would otherwise keep the choice pending for good.
 */
const PATIENCE_MS = 10_000

type Measures = Pick<Attachment, 'width' | 'height' | 'durationMs' | 'hasAudio'>

/** Its address lives until somebody frees it. */
async function pick(
  file: File,
  describe: (uri: string) => Promise<Omit<Attachment, 'id' | 'localUri' | 'size'>>,
) {
  // Made before `describe` runs, because photos and films are measured by loading them from this
  // address.
  const localUri = URL.createObjectURL(file)
  try {
    const attachment: Attachment = {
      id: crypto.randomUUID(),
      localUri,
      size: file.size,
      ...(await describe(localUri)),
    }
    // Checked last, when the measures are in. A refusal here passes through the catch below like a
    // failed measurement.
    validateAttachment(attachment)
    return attachment
  } catch (error) {
    // On failure the caller gets no attachment, so nobody else could free the address. On success
    // it stays alive and is the caller's to free.
    URL.revokeObjectURL(localUri)
    throw error
  }
}

export const pickedPhoto = (file: File) =>
  pick(file, async (uri) => ({
    kind: 'image',
    mimeType: inferMediaMimeType('image', file.type, file.name),
    ...(await photoMeasures(uri)),
  }))

export const pickedVideo = (file: File) =>
  pick(file, async (uri) => ({
    kind: 'video',
    mimeType: inferMediaMimeType('video', file.type, file.name),
    ...(await filmMeasures(uri)),
  }))

export const pickedDocument = (file: File) =>
  pick(file, async () => ({
    kind: 'document',
    fileName: file.name,
    mimeType: fileMimeType(file.name, file.type),
    fileChunks: FILE_CHUNKS,
  }))

/** One that agents can read, too. */
export async function pickedText(file: File): Promise<Attachment> {
  // Read first: if this throws, no address has been made yet. Its type replaces the one that
  // `pickedDocument` worked out, since it comes last in the spread.
  const mimeType = await textDocumentType(file)
  return { ...(await pickedDocument(file)), mimeType }
}

async function photoMeasures(uri: string): Promise<Measures> {
  const photo = new Image()
  photo.src = uri
  // Rejects when the browser can't decode the picture, and the natural sizes are known once it
  // resolves.
  await photo.decode()
  return { width: photo.naturalWidth, height: photo.naturalHeight }
}

async function filmMeasures(uri: string): Promise<Measures> {
  const film = Object.assign(document.createElement('video'), { preload: 'metadata', muted: true, src: uri })
  try {
    await new Promise((resolve, reject) => {
      // Waits for the first frame and not just for the metadata.
      film.addEventListener('loadeddata', resolve)
      film.addEventListener('error', reject)
      // Left running after success, where it does no harm: a settled promise ignores a later
      // `reject`.
      setTimeout(reject, PATIENCE_MS)
    })
    if (!film.videoWidth) throw new Error('Не удалось выбрать файл') // sound without a picture
    // Seconds become whole milliseconds: 12.3456 gives 12346. An infinite or unknown length is
    // left undefined.
    const durationMs = Number.isFinite(film.duration) ? Math.round(film.duration * 1000) : undefined
    return { width: film.videoWidth, height: film.videoHeight, durationMs, hasAudio: isAudible(film) }
  } finally {
    // Without its source, `load()` makes the element let go of the file. The result above has been
    // worked out by then, including the look at the sound tracks.
    film.removeAttribute('src')
    film.load()
  }
}

/** Only its stream tells, and not in every browser. */
function isAudible(film: HTMLVideoElement & { captureStream?: () => MediaStream }): boolean | undefined {
  const stream = film.captureStream?.()
  // Undefined means that the browser can't tell, false that the stream has no sound track.
  return stream && stream.getAudioTracks().length > 0
}
