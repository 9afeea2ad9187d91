// A made-up call, to look at: nobody is on the other side, and the buttons only change what is shown.
import { createStore } from 'zustand/vanilla'

import { noCall, type CallMediaKind, type CallPhase, type CallStatusState } from '../../src/calls/types.ts'
import type { CallOutcome, RecentCall } from '../../src/calls/history/entries.ts'
import { createCallHistories } from '../../src/calls/history/histories.ts'
import type { Calls } from '../../src/calls/index.ts'
import { registerCallVideoStream } from '../../src/calls/media/streams.ts'
import type { Conversation } from '../../src/messaging/index.ts'
import { paint } from './files.ts'
import { ME } from './people.ts'

function picture(hue: number): string {
  // Draws four times a second, as often as the stream takes a frame. The value passed to `draw`
  // climbs from 0 to just under 0.4 and starts again every four seconds: 1000 ms into a round it
  // is 0.1. The timer runs until the page is loaded again.
  const { canvas, draw } = paint(1280, 720, hue)
  const stream = canvas.captureStream(4)
  setInterval(() => draw((Date.now() % 4000) / 10_000), 250)
  return registerCallVideoStream(stream)
}

/** `audio` or `video`, `group` when there are more, then the phase: `video-group-active`. */
export function madeUpCalls(sample: string | null, chats: readonly Conversation[]): Calls {
  const store = createStore<CallStatusState>(() => noCall)
  const set = (state: Partial<CallStatusState>) => store.setState(state)

  // An id that isn't among the chats still gives a call, with neither conversation nor peer. A
  // group gets four invented people; otherwise the chat's id doubles as the other person's. Remote
  // pictures exist only if the call begins as active, and its clock then starts at 754 seconds,
  // 12:34.
  function begin(conversationId: string, mediaKind: CallMediaKind, phase: CallPhase, isGroup = false) {
    const now = new Date().toISOString()
    const conversation = chats.find(({ id }) => id === conversationId) ?? null
    const video = mediaKind === 'video'
    const others = isGroup ? ['a', 'b', 'c', 'd'] : [conversationId]
    // `noCall` comes first to clear what the last call left, such as being muted or minimized.
    set({
      ...noCall,
      call: {
        id: crypto.randomUUID(),
        conversationId,
        callerId: ME,
        isGroup,
        mediaKind,
        status: 'active',
        createdAt: now,
        lastHeartbeatAt: now,
      },
      phase,
      conversation: isGroup && conversation ? { ...conversation, title: 'Поход на Ладогу' } : conversation,
      peer: isGroup ? null : (conversation?.members.find(({ id }) => id !== ME) ?? null),
      participants: [ME, ...others].map((userId) => ({
        callId: '',
        userId,
        status: 'joined',
        lastHeartbeatAt: now,
      })),
      speaker: video,
      cameraEnabled: video,
      localVideoStreamURL: video ? picture(320) : null,
      remoteVideoStreams:
        video && phase === 'active'
          ? Object.fromEntries(others.map((id, index) => [id, picture(200 + index * 70)]))
          : {},
      durationSeconds: phase === 'active' ? 754 : 0,
    })
  }

  if (sample) {
    // The first word is the kind and the last the phase, with `group` anywhere:
    // `video-group-active` gives a video call of five that is under way. The casts check nothing,
    // so a misspelt word goes into the store as it is.
    const words = sample.split('-')
    begin('chat0', words[0] as 'audio', words.at(-1) as CallPhase, words.includes('group'))
  }
  // One timer serves every call; it counts only while the phase is active.
  setInterval(() => {
    const { phase, durationSeconds } = store.getState()
    if (phase === 'active') set({ durationSeconds: durationSeconds + 1 })
  }, 1000)

  // From the page, `calls.ring('video')` lets a call come in from the first chat; without a kind
  // it is audio.
  Object.assign(globalThis, {
    calls: { store, ring: (kind: CallMediaKind = 'audio') => begin('chat0', kind, 'incoming') },
  })

  const end = async () => set(noCall)
  return {
    store,
    selectUser: () => {},
    nativeCallsAvailable: true,
    // Stays at "calling" by itself: no one answers until `acceptCall` is used.
    startCall: async (id, mediaKind = 'audio') => begin(id, mediaKind, 'calling'),
    // Changes the phase alone, so a video call that was ringing gets no remote pictures, and its
    // clock goes on from 0.
    acceptCall: async () => set({ phase: 'active', minimized: false }),
    declineCall: end,
    hangUp: end,
    minimizeCall: () => set({ minimized: true }),
    restoreCall: () => set({ minimized: false }),
    restoreCallAudio: () => {},
    toggleMuted: () => set({ muted: !store.getState().muted }),
    toggleSpeaker: () => set({ speaker: !store.getState().speaker }),
    toggleCamera: () => set({ cameraEnabled: !store.getState().cameraEnabled }),
    switchCamera: () => {},
  }
}

/**
 * Newest first, since a higher index below means an older call.
 */
const outcomes: CallOutcome[] = [
  'unanswered',
  'completed',
  'missed',
  'completed',
  'completed',
  'missed',
  'declined',
]

/** Each chat has had a few calls, the last of them minutes ago. */
export async function madeUpHistories(chats: readonly Conversation[]) {
  // Chat 2 with index 1 gets an id ending in 201 and a time 37 + 10 + 3 = 50 minutes ago. Ids stay
  // unique as long as a chat has no more than 100 outcomes.
  const calls = chats.flatMap(({ id: conversationId }, chat) =>
    outcomes.map((outcome, index): RecentCall => ({
      id: `00000000-0000-4000-8000-${String(chat * 100 + index).padStart(12, '0')}`,
      conversationId,
      createdAt: new Date(Date.now() - (index * 37 + chat * 5 + 3) * 60_000).toISOString(),
      mediaKind: (chat + index) % 3 ? 'audio' : 'video',
      direction: outcome === 'unanswered' || index === 3 ? 'outgoing' : 'incoming',
      outcome,
    })),
  )
  // ISO times in UTC sort correctly as text. Paging below relies on this order, newest first.
  const all = calls.toSorted((a, b) => b.createdAt.localeCompare(a.createdAt))
  return createCallHistories({
    service: {
      getRecentCalls: async (cursor) => {
        // Continues behind the call that the cursor names. An unknown id gives -1 + 1 = 0, and so
        // starts from the top, as having no cursor does.
        const rest = all.slice(cursor ? all.findIndex(({ id }) => id === cursor.id) + 1 : 0)
        return { items: rest.slice(0, 50), hasMore: rest.length > 50 }
      },
      // Gives all calls of the chat, whatever their outcome, in a single page.
      getMissedCallHistory: async (id) => ({
        items: all.filter(({ conversationId }) => conversationId === id),
        hasMore: false,
        clearedAt: null,
      }),
      // Resolves but removes nothing: the calls are still there when asked for again.
      deleteMissedCallHistory: async () => {},
      observeCallHistory: () => () => {},
    },
    observeRecovery: () => () => {},
    now: Date.now,
  })
}
