/*
 * English wording for a group's info view, including its encryption note and participant list.
 */
import type { Texts } from '../measure.ts'

/**
 * syncing explains why the list may lag: it updates as participants come online.
 */
export const group: Texts['group'] = {
  about: 'Group info',
  private: 'PROTECTED GROUP',
  secureChat: 'Private group conversation',
  secureChatHint: 'Messages and files are encrypted on participants’ devices before sending.',
  participants: 'Participants',
  notFound: 'Group not found',
  backToChats: 'Back to chats',
  syncing: 'The list updates when participants come online.',
}
