// What belongs to this computer rather than to one signed-in person. Accounts and messaging share it: two
// makers of a device identity would publish a key whose private half the other one holds.
import { createServiceClock } from './backend/clock.ts'
import { createMessageWrites } from './backend/messageWrites.ts'
import { createCacheSessions } from './cache/index.ts'
import { createSealer } from './crypto/index.ts'
import { createDeviceIdentity, createThisDevice } from './device/index.ts'
import type { Environment } from './environment.ts'
import { createConversationKeys } from './keys/index.ts'
import { createOutbox } from './outbox/index.ts'
import { createAvatars } from './profiles/index.ts'
import {
  createDecryptedMedia,
  createFileSources,
  createMediaService,
  createTransferProgresses,
  type FileDownload,
  type FileUpload,
} from './transfer/index.ts'
import { i18n } from '../i18n/index.ts'

/**
 * Inferred from the function below, so a member added to its return value joins the type by
 * itself.
 */
export type Foundation = ReturnType<typeof createFoundation>

/**
 * The parts are made in the order they need each other: identity before device, device before
 * keys, clock before caches, and media and sealer before the transfers that use them.
 */
export function createFoundation(environment: Environment) {
  const { backend, secure, keyValue, cache, appState, deviceName, language, fetch, now } = environment
  const identity = createDeviceIdentity({ secure })
  // The platform follows from the cache worker: present means 'desktop', null means 'web'.
  const platform = cache ? 'desktop' : 'web'
  const device = createThisDevice({
    backend,
    secure,
    identity,
    appState,
    deviceName,
    platform,
    language,
    now,
  })
  const keys = createConversationKeys({ backend, secure, keyValue, device, now })
  const clock = createServiceClock({ now })
  // Caches here and the outbox below take clock.now, so both work with the same time; device,
  // keys, avatars and transfers get the environment's own now.
  const caches = createCacheSessions({ cache, now: clock.now })
  const media = createMediaService({ backend, fetch })
  const sealer = createSealer({ startWorker: environment.startSealingWorker })
  const progresses = createTransferProgresses()
  const openSource = createFileSources({ fetch })
  return {
    identity,
    clock,
    device,
    keys,
    caches,
    media,
    sealer,
    progresses,
    /** Reads a file by its address, piece by piece. */
    openSource,
    decrypted: createDecryptedMedia(),
    // The download code is imported when a file is asked for, so a failed import rejects this call
    // just as a failed download would. Each call builds its own downloader from the shared media
    // service and sealer.
    async downloadFile(download: FileDownload) {
      const { createFileDownloads } = await import('./transfer/largeFiles/fileDownload.ts')
      return createFileDownloads({ media, fetch, sealer, now })(download)
    },
    service: backend && createService(backend),
  }

  // Runs when there is a backend; otherwise `service` is null, and callers must check for that.
  // The client comes in as a parameter because the null check on `backend` doesn't carry into a
  // function declaration.
  function createService(client: NonNullable<typeof backend>) {
    // Handed to the outbox, which can thus send large files without loading their code beforehand.
    const uploadFile = async (upload: FileUpload) => {
      const { createFileUploads } = await import('./transfer/largeFiles/fileUpload.ts')
      return createFileUploads({ media, openSource, sealer, now })(upload)
    }
    const writes = createMessageWrites({ client, removeMedia: (paths) => media.removeExternalMedia(paths) })
    return {
      client,
      writes,
      avatars: createAvatars({ client, media, fetch, t: i18n.t, now }),
      outbox: createOutbox({
        caches,
        keys,
        writes,
        media,
        uploadFile,
        openSource,
        progresses,
        sealer,
        fetch,
        now: clock.now,
      }),
    }
  }
}
