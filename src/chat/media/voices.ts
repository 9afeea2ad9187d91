// The voice messages of an open chat, as their player wants them.
import { sound } from '../../media/sound.ts'
import { createVoicePlayback, type VoiceTrack } from '../../media/voice/playback.ts'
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
  playing.store.subscribe(({ voice }) => playback.allow(voice))
  return {
    ...playback,
    /** While messages are being chosen, every press chooses. */
    hold: (id: string) => !selection.store.getState().ids.size && playback.hold(id),
  }
}
