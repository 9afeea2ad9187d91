// How calls ask the service. Calls and who is in them are changed by its functions alone; signals are inserted here.
import type { RealtimePostgresChangesPayload, SupabaseClient } from '@supabase/supabase-js'

import { FOR_PEOPLE } from '../../lib/refusals.ts'
import { codeOf } from '../../service/errors.ts'
import { watchFeed } from '../../service/feed.ts'
import { answer } from '../../service/requests.ts'
import type { AppState } from '../../service/surroundings.ts'
import type { AudioCall, AudioCallParticipant, AudioCallSignal, CallMediaKind } from '../types.ts'
import { createIceServers } from './iceServers.ts'
import {
  edgeFunctions,
  functions,
  mapAudioCall,
  mapAudioCallParticipant,
  mapAudioCallSignal,
  tables,
  type CallRow,
  type ParticipantRow,
  type SignalRow,
} from './rows.ts'

/** The service's own words, the weightiest first, and what people read of them. */
const REFUSALS = [
  ['USER_BUSY', 'Пользователь сейчас занят другим звонком'],
  ['GROUP_CALL_TOO_LARGE', 'В конференции может быть не больше 8 участников'],
  ['NO_AVAILABLE_PARTICIPANTS', 'Сейчас некому принять групповой звонок'],
  ['CALL_ALREADY_FINISHED', 'Звонок уже завершён'],
  ['CALL_NOT_FOUND', 'Звонок больше недоступен'],
] as const

/**
 * Neither id nor creation time is among these fields, and the insert sends neither.
 */
export type NewSignal = { callId: string; senderId: string; targetUserId: string } & Pick<
  AudioCallSignal,
  'kind' | 'payload'
>

/** Made for one signed-in person. */
export type CallService = ReturnType<typeof createCallService>

/**
 * The relay list is remembered inside the function made by createIceServers, so each service made
 * here starts with none and keeps its own. The clock `now` serves that list alone.
 */
export function createCallService({
  client,
  appState,
  stunUrls,
  now,
}: {
  client: SupabaseClient
  appState: AppState
  stunUrls: readonly string[]
  now: () => number
}) {
  /** Functions answer with one row, a list of rows, or nothing. */
  async function call(name: string, values?: object): Promise<AudioCall | null> {
    // The reply has to be awaited inside the try: a promise passed on as it is would reject past
    // the catch, and people would read the raw message.
    try {
      const reply = await answer<CallRow | CallRow[] | null>(client.rpc(name, values))
      const row = Array.isArray(reply) ? reply[0] : reply
      // An empty list gives undefined here, and a row whose columns are all null has no id; both
      // count as no call, just like a plain null.
      return row?.id ? mapAudioCall(row) : null
    } catch (error) {
      // Something thrown that is no Error gets an empty text, matches no refusal and is thrown on
      // unchanged.
      const message = error instanceof Error ? error.message : ''
      // The first match wins, so the order of REFUSALS decides when a message holds two of the
      // words. The word may stand anywhere in the message. The new error carries the readable
      // text, with the code read from the caught error and a hint that marks it as meant for
      // people.
      const refusal = REFUSALS.find(([word]) => message.includes(word))
      if (!refusal) throw error
      throw Object.assign(new Error(refusal[1]), { code: codeOf(error), hint: FOR_PEOPLE })
    }
  }

  // Turns "no call" into an error for requests that must yield one. A refusal already thrown by
  // `call` passes through with its own text, and `otherwise` is used just for a missing row.
  async function certain(made: Promise<AudioCall | null>, otherwise: string): Promise<AudioCall> {
    const row = await made
    if (!row) throw new Error(otherwise)
    return row
  }

  // The reply isn't read or passed on: callers learn when the request is over, not what came of
  // it.
  async function push(callId: string, event: 'incoming' | 'ended') {
    await client.functions.invoke(edgeFunctions.push, { body: { callId, event } })
  }

  // Without a filter the key is left out altogether, and the subscription covers the whole table.
  // The event is added by whoever spreads this in.
  const changesOf = (table: string, filter?: string) => ({
    schema: 'public',
    table,
    ...(filter && { filter }),
  })

  return {
    getCallIceServers: createIceServers({ client, stunUrls, now }),

    // Both kinds take the same argument but go through different database functions, each with its
    // own message for a missing row.
    startCall: (conversationId: string, mediaKind: CallMediaKind) =>
      mediaKind === 'video'
        ? certain(
            call(functions.startVideo, { target_conversation_id: conversationId }),
            'Не удалось создать видеозвонок',
          )
        : certain(
            call(functions.startAudio, { target_conversation_id: conversationId }),
            'Не удалось создать звонок',
          ),
    // Declining goes through the same function with `accept` false, and it too must bring back a
    // row, or this throws.
    answerAudioCall: (callId: string, accept: boolean) =>
      certain(
        call(functions.answer, { target_call_id: callId, accept_call: accept }),
        'Не удалось ответить на звонок',
      ),
    // Unlike starting and answering, ending may resolve to null without being an error.
    endAudioCall: (callId: string) => call(functions.end, { target_call_id: callId }),
    // The row that comes back is dropped, but a refusal still rejects, in the same readable words
    // as elsewhere.
    async heartbeatAudioCall(callId: string) {
      await call(functions.heartbeat, { target_call_id: callId })
    },
    /** The call that still rings here or was joined, on whatever computer. */
    getOpenAudioCall: () => call(functions.open),

    // Reads the table directly, so errors here don't pass through REFUSALS. An unknown id gives an
    // empty list and therefore null.
    async getAudioCall(callId: string): Promise<AudioCall | null> {
      const [row] = await answer<CallRow[]>(client.from(tables.calls).select().eq('id', callId).limit(1))
      return row ? mapAudioCall(row) : null
    },
    // In order of joining; people without a joining time come last.
    async getAudioCallParticipants(callId: string): Promise<AudioCallParticipant[]> {
      const rows = await answer<ParticipantRow[]>(
        client
          .from(tables.participants)
          .select()
          .eq('call_id', callId)
          .order('joined_at', { ascending: true, nullsFirst: false }),
      )
      return rows.map(mapAudioCallParticipant)
    },

    async sendAudioCallSignal({ callId, senderId, targetUserId, kind, payload }: NewSignal) {
      const row = { call_id: callId, sender_id: senderId, target_user_id: targetUserId, kind, payload }
      await answer(client.from(tables.signals).insert(row))
    },
    /** All of them, oldest first: ids are given before a signal can be seen, so none of them says "up to here". */
    async getAudioCallSignals(callId: string): Promise<AudioCallSignal[]> {
      // The newest are asked for first: a hosted service cuts long lists off at their end.
      const rows = await answer<SignalRow[]>(
        client.from(tables.signals).select().eq('call_id', callId).order('id', { ascending: false }),
      )
      // Turned round after the query: ids 9, 8, 7 arrive and 7, 8, 9 are returned. If the list was
      // cut, the oldest are the ones that are lacking.
      return rows.toReversed().map(mapAudioCallSignal)
    },

    requestIncomingCallPush: ({ id }: AudioCall) => push(id, 'incoming'),
    requestCallEndedPush: ({ id }: AudioCall) => push(id, 'ended'),

    /** Every call that this person may see, and their own place in calls. */
    watchCalls: (
      userId: string,
      on: {
        /**
         * Called for new and for changed rows alike, so a listener has to cope with a call it
         * already knows.
         */
        call: (call: AudioCall) => void
        /**
         * Also called when the row is deleted, with the old row. How many of its columns are
         * filled then depends on the table's replica identity in Postgres.
         */
        ownParticipant: (participant: AudioCallParticipant) => void
        subscribed: () => void
      },
    ) =>
      watchFeed({
        client,
        appState,
        name: `calls-${userId}`,
        subscribed: on.subscribed,
        // The two listeners for calls have no filter of their own, while the one for participants
        // is narrowed to this person's rows.
        bind: (channel) =>
          channel
            .on<CallRow>('postgres_changes', { event: 'INSERT', ...changesOf(tables.calls) }, (change) =>
              on.call(mapAudioCall(change.new)),
            )
            .on<CallRow>('postgres_changes', { event: 'UPDATE', ...changesOf(tables.calls) }, (change) =>
              on.call(mapAudioCall(change.new)),
            )
            .on<ParticipantRow>(
              'postgres_changes',
              { event: '*', ...changesOf(tables.participants, `user_id=eq.${userId}`) },
              (change: RealtimePostgresChangesPayload<ParticipantRow>) =>
                on.ownParticipant(
                  mapAudioCallParticipant(
                    (change.eventType === 'DELETE' ? change.old : change.new) as ParticipantRow,
                  ),
                ),
            ),
      }),

    watchSignals: (
      callId: string,
      on: { signal: (signal: AudioCallSignal) => void; subscribed: () => void },
    ) =>
      watchFeed({
        client,
        appState,
        name: `call-signals-${callId}`,
        subscribed: on.subscribed,
        // The filter names the call but not the target, so choosing signals by `targetUserId` is
        // left to the listener.
        bind: (channel) =>
          channel.on<SignalRow>(
            'postgres_changes',
            { event: 'INSERT', ...changesOf(tables.signals, `call_id=eq.${callId}`) },
            (change) => on.signal(mapAudioCallSignal(change.new)),
          ),
      }),

    // Tells that somebody's row was added, changed or removed, but not whose: `changed` is
    // declared without arguments, and getAudioCallParticipants gives the list itself.
    watchParticipants: (callId: string, on: { changed: () => void; subscribed: () => void }) =>
      watchFeed({
        client,
        appState,
        name: `call-participants-${callId}`,
        subscribed: on.subscribed,
        bind: (channel) =>
          channel.on(
            'postgres_changes',
            { event: '*', ...changesOf(tables.participants, `call_id=eq.${callId}`) },
            on.changed,
          ),
      }),
  }
}
