export { MessengerProvider, useMessenger, useMessengerState, type Messenger } from './MessengerProvider.tsx'
export type * from './types.ts'
