/*
 * English wording for a profile view: copying the username, last activity and privacy notes.
 */
import type { Texts } from '../measure.ts'

/**
 * lastSeen ends in a colon because a value is expected to follow it.
 */
export const contactProfile: Texts['contactProfile'] = {
  title: 'Profile',
  message: 'Message',
  copy: 'Copy username',
  copied: 'Copied',
  copyFailed: 'Could not copy the username',
  lastSeen: 'Last active:',
  privacy: 'Privacy',
  privateChat: 'Protected private chat',
  secureHint: 'Messages and files are encrypted on your devices before sending.',
  notFound: 'Profile not found',
}
