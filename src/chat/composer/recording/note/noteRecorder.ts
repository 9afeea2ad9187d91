/*
 * Adapts the camera to the Recorder interface that recording.ts drives. `allow` is asked before
 * the button changes to video, `start` opens the camera and puts its picture into the camera
 * store, and the returned take turns the file into an attachment. The session's abort signal ends
 * it all: it stops the watching of the window and clears the picture, after a cancel and after a
 * successful send alike.
 */
import type { StoreApi } from 'zustand/vanilla'

import { i18n } from '../../../../i18n/index.ts'
import { noteType, recordNote, tryCamera } from '../../../../media/video/notes/camera.ts'
import type { Attachment } from '../../../../messaging/index.ts'
import { appState } from '../../../../page/appState.ts'
import { prepareDesktopCallPermissions } from '../../../../page/callPermissions.ts'
import { desktopBridge } from '../../../../page/storage/secureItems.ts'
import type { Recorder } from '../recording.ts'

/** Whoever lets go sooner didn't mean to record. */
const SHORTEST_MS = 700

/** What the camera sees while somebody records. */
export type Camera = { store: StoreApi<{ picture: HTMLVideoElement | null }> }

const isRefusal = (error: unknown) => error instanceof DOMException && error.name === 'NotAllowedError'

export function createNoteRecorder({
  camera,
  showAlert,
  lend,
}: {
  camera: Camera
  showAlert: (title: string, message: string) => void
  /** Takes care of a file's address once its recording has ended for good and nobody needs it any more. */
  lend: (uri: string, recording: AbortSignal) => void
}): Recorder {
  return {
    words: () => ({
      title: i18n.t('videoNote.message'),
      notStarted: i18n.t('videoNote.unavailable'),
      notSent: i18n.t('videoNote.sendError'),
    }),

    // A refusal is explained here and answered with false. Other errors are passed on to
    // changeMode, which shows the notStarted text. `isWanted` is asked only after the waiting,
    // because a recording or a call may have begun meanwhile, and then no alert should appear.
    async allow(isWanted) {
      noteType()
      await prepareDesktopCallPermissions('video')
      if (desktopBridge()) return true
      try {
        await tryCamera()
        return true
      } catch (error) {
        if (!isRefusal(error)) throw error
        if (isWanted()) showAlert(i18n.t('videoNote.permissionTitle'), i18n.t('videoNote.permission'))
        return false
      }
    },

    async start({ signal, finish }) {
      // Shared by the observer and both checks below; once false it stays false for this
      // recording.
      let isSeen = true
      const stopWatching = appState.observe(() => {
        if (appState.isVisible()) return
        isSeen = false // nobody is filmed behind a window that has gone
        // This ends a running recording through the normal path, where the take below answers null
        // and nothing is sent. While the camera is still opening the call does nothing, because
        // the phase isn't 'recording' yet; the check after recordNote covers that case.
        finish()
      })
      signal.addEventListener('abort', () => {
        stopWatching()
        camera.store.setState({ picture: null })
      })
      const note = await recordNote({
        signal,
        show: (picture) => camera.store.setState({ picture }),
        onStopped: finish,
      })
      // With null, recording.ts cancels, which aborts the signal and so runs the cleanup above.
      if (!isSeen) return null
      return {
        async finish(): Promise<Attachment | null> {
          const { file, durationMs } = await note.finish()
          // Null means drop it without an alert: 650 ms is discarded, 700 ms is sent. The check
          // comes before the object URL is created, so a dropped note leaves no address to
          // release.
          if (!isSeen || durationMs < SHORTEST_MS) return null
          const localUri = URL.createObjectURL(file)
          lend(localUri, signal)
          return {
            id: crypto.randomUUID(),
            kind: 'video',
            videoNote: { version: 1 },
            localUri,
            mimeType: file.type,
            durationMs,
            size: file.size,
            hasAudio: true,
          }
        },
      }
    },
  }
}
