// What messaging shows while nobody is signed in.
import type { MessengerState } from './types.ts'

export const signedOutState: MessengerState = {
  actorId: null,
  conversations: [],
  messages: {},
  contacts: [],
  loading: false,
  error: null,
  history: {},
}
