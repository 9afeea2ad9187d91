/*
 * Adapts the microphone to the Recorder interface that recording.ts drives. `start` asks for
 * permission, begins recording and returns a take; its `finish` turns the file into an audio
 * attachment, or null when it is too short. There is no `allow`, so changing to voice asks nothing
 * and permission is dealt with at the first hold.
 */
import { recordVoice } from '../../../media/voice/recorder.ts'
import { MEDIA_LIMITS, type Attachment } from '../../../messaging/index.ts'
import { prepareDesktopCallPermissions } from '../../../page/callPermissions.ts'
import type { Recorder } from './recording.ts'

/** Whoever lets go sooner didn't mean to record. */
const SHORTEST_MS = 450

const isRefusal = (error: unknown) => error instanceof DOMException && error.name === 'NotAllowedError'

export function createVoiceRecorder({
  showAlert,
  lend,
}: {
  showAlert: (title: string, message: string) => void
  /** Takes care of a file's address once its recording has ended for good and nobody needs it any more. */
  lend: (uri: string, recording: AbortSignal) => void
}): Recorder {
  return {
    words: () => ({
      title: 'Голосовое сообщение',
      notStarted: 'Не удалось начать запись',
      notSent: 'Не удалось отправить аудио',
    }),

    async start({ signal, stopped }) {
      await prepareDesktopCallPermissions('audio')
      // The button may have been let go while permission was being asked; the microphone then
      // isn't opened at all.
      if (signal.aborted) return null
      try {
        const recording = await recordVoice({
          signal,
          longestMs: MEDIA_LIMITS.audio.maxDurationMs!,
          onStopped: stopped,
        })
        // Having a `stop` makes recording.ts keep a voice message when the chat is left or sending
        // fails, where a take without it is cancelled.
        return {
          stop: recording.stop,
          async finish(): Promise<Attachment | null> {
            const { file, durationMs } = await recording.finish()
            // 449 ms is dropped without an alert, 450 ms is sent.
            if (durationMs < SHORTEST_MS) return null
            const localUri = URL.createObjectURL(file)
            lend(localUri, signal)
            const { type: mimeType, size } = file
            return { id: crypto.randomUUID(), kind: 'audio', localUri, mimeType, size, durationMs }
          },
        }
      } catch (error) {
        // A refusal gets its own alert here and ends as null, so recording.ts cancels without a
        // second one. Other errors go on to its catch, which shows the notStarted text.
        if (!isRefusal(error)) throw error
        if (!signal.aborted)
          showAlert(
            'Нужен микрофон',
            'Разрешите Talvek использовать микрофон в настройках системы и браузера.',
          )
        return null
      }
    },
  }
}
