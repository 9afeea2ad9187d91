import { createNotePlayer } from '../../media/video/notes/player.ts'
import type { Stills } from '../../media/video/stills.ts'
import { sound } from '../../media/sound.ts'
import type { createSelection } from '../actions/selection.ts'
import type { Films } from './films.ts'
import type { InTheWay, Playing } from './playing.ts'

/** Whoever comes back from there, or has spoken meanwhile, isn't met by a voice. */
const ENDS_SOUND: readonly InTheWay[] = ['hidden', 'call', 'recordingNote', 'recordingVoice']

const NONE: ReadonlySet<string> = new Set()

/** The video notes of an open chat: what is in view plays, as far as anything may play there. */
export function createNotes({
  stills,
  films,
  playing,
  selection,
}: {
  stills: Stills
  films: Films
  playing: Playing
  selection: Pick<ReturnType<typeof createSelection>, 'store'>
}) {
  const player = createNotePlayer({ picture: document.createElement('video'), stills, sound })
  const hold = () => player.hold(!playing.store.getState().notes || selection.store.getState().ids.size > 0)

  function offer({ notes, moving } = films.store.getState()) {
    player.offer(notes, playing.isWaitingFor('unseen') ? NONE : moving) // what sounds goes on
  }

  hold()
  offer()
  films.store.subscribe((state) => offer(state))
  selection.store.subscribe(hold)
  playing.store.subscribe(() => {
    hold()
    offer()
    if (playing.isWaitingFor('hidden')) player.stop()
    else if (ENDS_SOUND.some(playing.isWaitingFor)) player.quiet()
  })
  return player
}
