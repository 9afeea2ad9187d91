// Sends stickers from the panel below the composer: at once, beside whatever is being written.
import { createStore } from 'zustand/vanilla'

import { i18n } from '../../i18n/index.ts'
import {
  isStickerAttachment,
  type Attachment,
  type Message,
  type MessengerActions,
} from '../../messaging/index.ts'
import type { Draft } from './draft.ts'

const RECENT = 24

/**
 * Holds one send at a time per instance, with sendingId as both the lock and what the panel can
 * show.
 */
export function createStickers({
  conversationId,
  userId,
  messenger,
  draft,
  prepare,
  playSendSound,
  isShown,
  showAlert,
}: {
  conversationId: string
  userId: string
  messenger: Pick<MessengerActions, 'sendAttachment'>
  draft: Draft
  prepare: (stickerId: string) => Promise<Attachment>
  playSendSound: () => void
  isShown: () => boolean
  showAlert: (title: string, message: string) => void
}) {
  const store = createStore<{ sendingId: string | undefined }>(() => ({ sendingId: undefined }))

  return {
    store,

    /** Those sent in this chat, newest first. */
    recentOf(messages: readonly Message[]): string[] {
      const own = messages.filter(
        ({ senderId, attachment }) => senderId === userId && isStickerAttachment(attachment),
      )
      // The list is turned round to put the latest first, which relies on messages coming in
      // oldest first. Entries without a sticker id drop out.
      const ids = own.toReversed().flatMap(({ attachment }) => attachment?.sticker?.stickerId ?? [])
      // A Set keeps the first occurrence, here the latest use: A, B, A gives A, B. Cutting comes
      // after removing duplicates, so repeats don't use up places.
      return [...new Set(ids)].slice(0, RECENT)
    },

    async send(stickerId: string): Promise<void> {
      // Checked and locked without an await in between, so a quick second tap can't slip through.
      if (draft.store.getState().editing || store.getState().sendingId) return
      store.setState({ sendingId: stickerId })
      // Taken before the waiting, so a reply chosen while the sticker is on its way belongs to the
      // next message.
      const replyTo = draft.takeReply()
      try {
        await messenger.sendAttachment(conversationId, await prepare(stickerId), replyTo?.id)
        playSendSound()
      } catch {
        // A failure in preparing or sending gives the reply back, even when the chat is no longer
        // shown; only the alert depends on that.
        if (replyTo) draft.reply(replyTo)
        if (isShown()) showAlert(i18n.t('stickers.sendError'), i18n.t('stickers.retry'))
      } finally {
        // Runs after success and failure alike; otherwise one failed sticker would block all later
        // ones.
        store.setState({ sendingId: undefined })
      }
    },
  }
}
