// What messaging is while nobody is signed in: empty, and unwilling to change anything.
import type { MessengerActions, MessengerState } from './types.ts'

export const signedOutState: MessengerState = {
  actorId: null,
  conversations: [],
  messages: {},
  contacts: [],
  loading: false,
  error: null,
  history: {},
}

const nothing = async () => {}
const refuse = async (): Promise<never> => {
  throw new Error('Сессия не найдена')
}

export const signedOutActions: MessengerActions = {
  getConversation: () => undefined,
  refresh: nothing,
  ensureConversationMessages: nothing,
  refreshConversationMessages: nothing,
  probeConversationMessages: nothing,
  reconcileIncomingMessage: nothing,
  loadEarlierConversationMessages: nothing,
  loadLaterConversationMessages: nothing,
  showLatestConversationMessages: nothing,
  showConversationMessage: async () => false,
  loadAllConversationMessages: async () => [],
  setHistoryViewport: () => {},
  restoreConversationAttachment: refuse,
  restoreConversationImages: refuse,
  restoreConversationDocuments: refuse,
  hydrateConversationMedia: nothing,
  searchContacts: nothing,
  markConversationRead: nothing,
  sendText: nothing,
  sendAttachment: refuse,
  sendImageAlbum: refuse,
  retryMessage: refuse,
  editText: refuse,
  deleteMessages: refuse,
  forwardMessages: refuse,
  toggleReaction: refuse,
  startDirect: refuse,
  createGroup: refuse,
  createAiRoom: refuse,
  addGroupMember: refuse,
  removeGroupMember: refuse,
  setGroupMemberRole: refuse,
  setGroupMemberAiPermissions: refuse,
  renameGroup: refuse,
  updateGroupPhoto: refuse,
  setRetention: refuse,
  setNotificationSound: refuse,
  clearHistory: refuse,
  deleteConversation: refuse,
  leaveGroup: refuse,
}
