import type { AppRouter } from './router.ts'

/** For whoever isn't in the list of chats: back to the chat when it is open already, with its draft. */
export function openChat(router: AppRouter, id: string) {
  if (router.backTo('/chat/[id]', { id, panel: 'chats' })) return
  // As with a press in the list, another chat takes the place of an open one.
  const isInChat = router.place().path.startsWith('/chat/')
  router[isInChat ? 'replace' : 'push']('/chat/[id]', { id })
}
