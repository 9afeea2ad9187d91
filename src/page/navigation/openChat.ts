import { isOpenChat } from './href.ts'
import type { AppRouter } from './router.ts'

/** For whoever isn't in the list of chats: back to the chat when it is open already, with its draft. */
export function openChat(router: AppRouter, id: string) {
  if (router.backTo('/chat/[id]', { id, panel: 'chats' })) return
  openBeside(router, `/chat/${id}`)
}

/** As with a press in the list: another chat takes the place of an open one. */
export function openBeside(router: AppRouter, chat: string) {
  router[isOpenChat(router.place().path) ? 'replace' : 'push'](chat)
}
