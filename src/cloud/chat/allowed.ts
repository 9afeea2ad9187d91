// What somebody may do in the chat that is open. The service decides; this keeps away buttons that it would refuse.
import type { CloudButton, CloudChat, CloudMessage } from '../../../supabase/functions/_cloud/contract.ts'

export function mayWrite(chat: CloudChat | null): boolean {
  if (!chat || chat.status === 'deleted') return false
  if (chat.kind === 'bot') return !chat.blocked && chat.bot_status === 'active'
  return !!chat.is_owner || !!chat.permissions?.includes('publish')
}

/**
 * An own message to a bot, or any in a channel whose administrator has the right. A bot that one can't write to hears
 * of no change either.
 */
export function mayChange(
  chat: CloudChat,
  { sender_id }: CloudMessage,
  right: 'edit' | 'delete',
  userId: string,
): boolean {
  if (chat.kind === 'channel') return !!chat.permissions?.includes(right)
  return sender_id === userId && (right === 'delete' || mayWrite(chat))
}

/** Buttons that write for somebody: the newest message that speaks of them decides. */
export const offeredKeyboard = (messages: readonly CloudMessage[]): readonly Pick<CloudButton, 'text'>[] =>
  messages
    .findLast(({ reply_markup: markup }) => markup?.keyboard || markup?.remove_keyboard)
    ?.reply_markup?.keyboard?.flat() ?? []
