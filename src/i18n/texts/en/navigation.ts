/*
 * English section names and the call list's empty, failed and paging texts; empty and loadError
 * must stay distinct, since only one means there are no calls.
 */
import type { Texts } from '../measure.ts'

export const navigation: Texts['navigation'] = {
  contacts: 'Contacts',
  calls: 'Calls',
  settings: 'Settings',
  empty: 'No calls yet',
  emptyHint: 'Your incoming, outgoing and missed calls will appear here.',
  loadError: 'Could not load calls. Check your connection.',
  retry: 'Try again',
  more: 'Show more',
  openChat: 'Open chat',
  callError: 'Could not start the call',
}
