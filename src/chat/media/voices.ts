// The voice messages of an open chat, as their player wants them.
import { sound } from '../../media/sound.ts'
import type { VoicePlayback, VoiceTrack } from '../../media/voice/playback.ts'
import type { Message, MountedMessenger } from '../../messaging/index.ts'
import type { createSelection } from '../actions/selection.ts'
import type { Files } from './files.ts'
import type { Playing } from './playing.ts'

export function createVoices({
  conversationId,
  messenger,
  messages,
  files,
  playing,
  selection,
  now,
}: {
  conversationId: string
  messenger: Pick<MountedMessenger, 'store'>
  messages: () => readonly Message[]
  files: Pick<Files, 'take'>
  playing: Pick<Playing, 'store'>
  selection: Pick<ReturnType<typeof createSelection>, 'store'>
  now: () => number
}) {
  /** What is missing between the ends of what is loaded was deleted; beyond them it has merely scrolled away. */
  function isGone({ id, createdAt }: VoiceTrack) {
    const list = messages()
    if (list.some((message) => message.id === id)) return false
    const { hasEarlier, hasLater } = messenger.store.getState().history[conversationId] ?? {}
    return (
      (!hasEarlier || createdAt >= (list[0]?.createdAt ?? '')) &&
      (!hasLater || createdAt <= (list.at(-1)?.createdAt ?? ''))
    )
  }

  async function makePlayer(): Promise<VoicePlayback> {
    const { createVoicePlayback } = await import('../../media/voice/playback.ts')
    const playback = createVoicePlayback({
      take: files.take,
      tracks: () =>
        messages().flatMap(({ id, createdAt, expiresAt, kind, attachment }) =>
          kind === 'audio' && attachment
            ? [{ id, createdAt, expiresAt, durationMs: attachment.durationMs }]
            : [],
        ),
      isGone,
      sound,
      now,
    })
    const allow = () => playback.allow(playing.store.getState().voice)
    allow()
    playing.store.subscribe(allow)
    messagesChanged = playback.messagesChanged
    return {
      ...playback,
      /** While messages are being chosen, every press chooses. */
      hold: (id) => !selection.store.getState().ids.size && playback.hold(id),
    }
  }

  let player: Promise<VoicePlayback> | undefined
  let messagesChanged = () => {}
  return {
    /** Made for the first voice message that is drawn. */
    player: () => (player ??= makePlayer()),
    messagesChanged: () => messagesChanged(),
  }
}
