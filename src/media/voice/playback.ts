// Plays the voice messages of a chat, one at a time, and the next one when one ends. It belongs to the open chat, not to
// a row: rows come and go while it sounds.
import { createStore } from 'zustand/vanilla'

import type { Sound } from '../sound.ts'

const PATIENCE_MS = 20_000
/** Whoever drags to the very end still hears it end; a player that stands there would begin anew. */
const LAST_S = 0.1

export type VoiceTrack = {
  id: string
  createdAt: string
  durationMs?: number | undefined
  expiresAt?: string | undefined
}

type State = {
  /** The message that is being listened to. */
  id: string | null
  /** It sounds, or will as soon as it can. */
  playing: boolean
  loading: boolean
  failed: boolean
  /** In seconds. */
  position: number
  duration: number
  /** What the files themselves have said, in seconds. */
  lengths: ReadonlyMap<string, number>
}

const IDLE = { id: null, playing: false, loading: false, failed: false, position: 0, duration: 0 }

type Player = { track: VoiceTrack; audio: HTMLAudioElement; close: () => void }

export type VoicePlayback = ReturnType<typeof createVoicePlayback>

export function createVoicePlayback({
  take,
  tracks,
  isGone,
  sound,
  now,
}: {
  take: (messageId: string, options: { signal: AbortSignal }) => Promise<{ uri: string; release: () => void }>
  /** Those that are loaded, the oldest first. */
  tracks: () => readonly VoiceTrack[]
  /** Deleted, and not merely scrolled away. */
  isGone: (track: VoiceTrack) => boolean
  sound: Pick<Sound, 'take'>
  now: () => number
}) {
  const store = createStore<State>(() => ({ ...IDLE, lengths: new Map() }))
  const state = store.getState
  let player: Player | null = null
  let queue: VoiceTrack[] = []
  let mayPlay = false
  /** Somebody drags through it: the sound waits. */
  let isHeld = false
  let giveSoundBack = () => {}

  const isValid = (track: VoiceTrack) =>
    !isGone(track) && (!track.expiresAt || Date.parse(track.expiresAt) > now())

  /** One that somebody has chosen; all that came after it will follow. */
  function choose(id: string): VoiceTrack | undefined {
    const list = tracks()
    const index = list.findIndex((track) => track.id === id)
    if (index < 0 || !isValid(list[index])) return undefined
    queue = list.slice(index + 1)
    return list[index]
  }

  function letGo() {
    player?.close()
    player = null
    giveSoundBack()
  }

  function stop() {
    queue = []
    letGo()
    isHeld = false
    if (state().id) store.setState(IDLE)
  }

  function fail() {
    queue = []
    letGo()
    isHeld = false
    store.setState({ playing: false, loading: false, failed: true })
  }

  function next() {
    const track = queue.shift()
    if (!track) stop()
    else if (isValid(track)) open(track)
    else next()
  }

  function pause() {
    player?.audio.pause()
    giveSoundBack()
    store.setState({ playing: false })
  }

  function play() {
    if (!player) return
    const { audio } = player
    giveSoundBack()
    giveSoundBack = sound.take(pause)
    store.setState({ playing: true })
    if (!audio.src) return // it begins when the file is there
    audio.play().catch((error: Error) => {
      if (player?.audio === audio && error.name !== 'AbortError') fail()
    })
  }

  function open(track: VoiceTrack) {
    letGo()
    const life = new AbortController()
    const { signal } = life
    const audio = new Audio()
    let release = () => {}
    let patience = setTimeout(fail, PATIENCE_MS)
    player = {
      track,
      audio,
      close() {
        clearTimeout(patience)
        life.abort()
        audio.pause()
        audio.removeAttribute('src')
        audio.load() // frees what was loaded
        release()
      },
    }
    const duration = state().lengths.get(track.id) ?? (track.durationMs ?? 0) / 1000
    store.setState({ ...IDLE, id: track.id, loading: true, duration })

    const on = (event: string, listener: () => void) => audio.addEventListener(event, listener, { signal })
    on('durationchange', () => {
      const length = audio.duration
      if (!Number.isFinite(length) || length <= 0) return
      store.setState(({ lengths }) => ({ duration: length, lengths: new Map(lengths).set(track.id, length) }))
    })
    on('loadeddata', () => clearTimeout(patience))
    on('playing', follow)
    on('ended', () => !isHeld && next())
    on('error', fail)
    // The system's own keys, or headphones that were pulled out.
    on('pause', () => audio.paused && !audio.ended && !isHeld && state().playing && pause())
    on('play', () => !state().playing && !isHeld && play())

    if (!isHeld) play()
    take(track.id, { signal }).then(
      (lent) => {
        if (signal.aborted) return lent.release()
        release = lent.release
        clearTimeout(patience)
        patience = setTimeout(fail, PATIENCE_MS)
        audio.src = lent.uri
        store.setState({ loading: false })
        if (state().position) audio.currentTime = state().position // somebody has dragged meanwhile
        if (state().playing && !isHeld) play()
        return undefined
      },
      () => !signal.aborted && fail(),
    )
  }

  /** The bars move with every picture, not with the few reports of a player. */
  function follow() {
    if (!player || player.audio.paused || isHeld) return
    store.setState({ position: player.audio.currentTime })
    requestAnimationFrame(follow)
  }

  return {
    store,

    /** The one button of a voice message. */
    toggle(id: string) {
      if (!mayPlay) return
      const { id: current, failed, loading, playing } = state()
      if (id !== current) {
        const track = choose(id)
        if (track) open(track)
      } else if (failed) {
        const track = tracks().find((one) => one.id === id)
        if (track) open(track)
      } else if (loading) stop()
      else if (playing) pause()
      else play()
    },

    /** A drag begins. False: this message can't be heard. */
    hold(id: string): boolean {
      if (!mayPlay) return false
      const isCurrent = id === state().id && !state().failed
      const track = isCurrent ? undefined : choose(id)
      if (!isCurrent && !track) return false
      isHeld = true
      if (track) open(track)
      else player?.audio.pause()
      return true
    },

    /** The finger is at this part of the message, from 0 to 1. Where it lets go, the sound goes on. */
    drag(id: string, fraction: number, { letGo: isOver = false } = {}) {
      if (!isHeld || id !== state().id || !Number.isFinite(fraction)) return
      const { duration } = state()
      const position = Math.min(Math.max(0, fraction) * duration, Math.max(0, duration - LAST_S))
      store.setState({ position })
      if (!isOver) return
      isHeld = false
      if (player?.audio.src) player.audio.currentTime = position
      play()
    },

    /** Silence is asked for: a call, a recording, another chat. */
    allow(allowed: boolean) {
      mayPlay = allowed
      if (!allowed) stop()
    },

    messagesChanged() {
      if (player && !isValid(player.track)) stop()
    },

    stop,
  }
}
