// One player for all video notes of a chat. Those in view play silently, one at a time; a press gives one its sound.
// The picture is an element of its own that moves to the note which is playing: a list that is built anew doesn't
// interrupt it.
import { createStore } from 'zustand/vanilla'

import type { Message } from '../../../messaging/index.ts'
import type { Sound } from '../../sound.ts'
import { capture, letGoOf, momentOfStill } from '../capture.ts'
import type { Stills } from '../stills.ts'

/** Until then the still covers the picture: the first frames are often black. */
const COVERED_S = 0.25
const PATIENCE_MS = 8_000
const AT_END_S = 0.15

type State = {
  /** The note that has the player. */
  id: string | null
  /** It plays with its sound, which nobody but a person begins. */
  sounds: boolean
  isPaused: boolean
  isShown: boolean
  positionMs: number
  /** These files can't be played. */
  broken: ReadonlySet<string>
}

const REST = { id: null, sounds: false, isPaused: false, isShown: false, positionMs: 0 } as const

export type NotePlayer = ReturnType<typeof createNotePlayer>

export function createNotePlayer({
  picture,
  stills,
  sound,
}: {
  picture: HTMLVideoElement
  stills: Pick<Stills, 'of' | 'keep'>
  sound: Sound
}) {
  const store = createStore<State>(() => ({ ...REST, broken: new Set() }))
  const state = store.getState
  /** Files that have shown nothing in a long time: nobody waits for their still again. */
  const stillless = new Set<string>()
  let offered: readonly Message[] = []
  let moving: ReadonlySet<string> = new Set()
  let isHeld = false
  let loaded: string | undefined
  let giveBack: (() => void) | null = null
  let patience: ReturnType<typeof setTimeout> | undefined

  Object.assign(picture, {
    crossOrigin: 'anonymous', // or its picture couldn't be read
    playsInline: true,
    disablePictureInPicture: true,
    disableRemotePlayback: true,
  })
  picture.addEventListener('loadeddata', () => {
    const note = current()
    if (note && !stills.of(note)) store.setState({ isShown: true })
  })
  picture.addEventListener('timeupdate', moved)
  picture.addEventListener('ended', () => state().sounds && quiet())
  // What the file before has to say is no longer heard: the new one has no error yet.
  picture.addEventListener('error', () => picture.error && fail())

  const uriOf = (note: Message) => note.attachment!.localUri!
  const current = () => offered.find(({ id }) => id === state().id)

  function moved() {
    const note = current()
    if (!note) return
    const at = picture.currentTime
    if (at >= COVERED_S && !state().isShown) store.setState({ isShown: true })
    if (state().sounds) store.setState({ positionMs: at * 1000 })
    if (stills.of(note) || at < momentOfStill(picture.duration)) return
    const image = capture(picture, true)
    if (image) stills.keep(note, image)
    else stillless.add(uriOf(note))
    choose() // the next one needs its still too
  }

  function fail() {
    const note = current()
    if (note) store.setState(({ broken }) => ({ broken: new Set([...broken, uriOf(note)]) }))
    quiet()
  }

  /** 3 with sound, 2 for the first still, 1 for mere movement. */
  function wishOf(note: Message) {
    const { id, sounds, broken } = state()
    if (broken.has(uriOf(note))) return 0
    if (sounds && note.id === id) return 3
    if (!moving.has(note.id)) return 0
    return stills.of(note) || stillless.has(uriOf(note)) ? 1 : 2
  }

  /** Whoever plays goes on until somebody needs it more. */
  function choose() {
    if (isHeld) return apply()
    const most = Math.max(0, ...offered.map(wishOf))
    const wanted = most ? offered.filter((note) => wishOf(note) === most) : []
    load(wanted.find(({ id }) => id === state().id) ?? wanted[0])
  }

  function load(note: Message | undefined) {
    const uri = note && uriOf(note)
    if (uri !== loaded) {
      loaded = uri
      clearTimeout(patience)
      if (uri) {
        // An own note that has just been sent goes on from its new place.
        const from = note.id === state().id ? picture.currentTime : 0
        picture.src = uri
        picture.currentTime = from
        patience = setTimeout(() => {
          if (state().isShown || !current()) return
          stillless.add(uri)
          choose()
        }, PATIENCE_MS)
      } else {
        letGoOf(picture)
      }
      store.setState({ isShown: false, positionMs: 0 })
    }
    const id = note?.id ?? null
    if (id !== state().id) store.setState({ ...REST, id })
    apply()
  }

  function apply() {
    const { id, sounds, isPaused } = state()
    picture.muted = picture.loop = !sounds
    if (!id) return
    if (isPaused || isHeld) picture.pause()
    else picture.play().catch(() => {}) // its error event tells what matters
  }

  /** Back to silence, from the beginning. */
  function quiet() {
    giveBack?.()
    giveBack = null
    if (state().sounds) {
      store.setState({ sounds: false, isPaused: false, isShown: false, positionMs: 0 })
      picture.currentTime = 0
    }
    choose()
  }

  return {
    store,
    picture,
    quiet,

    /** The notes in view that have their file, and which of them may move by themselves. */
    offer(notes: readonly Message[], mayMove: ReadonlySet<string>) {
      offered = notes
      moving = mayMove
      if (state().sounds && !current()) quiet()
      else choose()
    },

    /** Something lies over the list; what played stands still until it is gone. */
    hold(held: boolean) {
      isHeld = held
      choose()
    },

    /** Nobody is there any more. */
    stop() {
      quiet()
      load(undefined)
    },

    /** With sound from the beginning; then it pauses and goes on. */
    press(id: string) {
      const note = offered.find((one) => one.id === id)
      if (!note || isHeld) return
      if (state().sounds && state().id === id) {
        const { isPaused } = state()
        if (isPaused && picture.duration - picture.currentTime < AT_END_S) picture.currentTime = 0
        store.setState({ isPaused: !isPaused })
        return apply()
      }
      giveBack?.()
      giveBack = sound.take(quiet)
      store.setState(({ broken }) => {
        const others = new Set(broken)
        others.delete(uriOf(note)) // somebody wants to see for themselves
        return { ...REST, id, sounds: true, broken: others }
      })
      load(note)
      picture.currentTime = 0
    },
  }
}
