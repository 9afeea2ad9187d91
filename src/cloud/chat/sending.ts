// Brings what somebody has written to the service. Whoever writes quickly needn't wait: one message leaves after the
// other.
import type { createActions } from '../client/actions.ts'
import { type CloudDraft, type Content, hasContent } from './draft.ts'
import { formattingAfterEdit } from './entities.ts'

export function createSending({
  chatId: chat_id,
  draft,
  act,
  isBusy,
  reload,
}: {
  chatId: string
  draft: CloudDraft
  act: ReturnType<typeof createActions>
  isBusy: () => boolean
  reload: () => Promise<void>
}) {
  const leaving: Content[] = []

  /** True when the service has it. */
  async function deliver({ text, bold, media, replyTo, editing }: Content): Promise<boolean> {
    const done = () => void reload() // the next one needn't wait for it
    const entities = editing ? formattingAfterEdit(editing, text) : []
    if (bold && text) entities.push({ type: 'bold', offset: 0, length: text.length })

    if (editing) {
      const message = { chat_id, message_id: editing.id }
      return !!(await (editing.media.length
        ? act('editMessageCaption', { ...message, caption: text, entities }, done)
        : act('editMessageText', { ...message, text, entities }, done)))
    }
    const answered = replyTo ? { reply_to_message_id: replyTo.id } : {}
    return !!(await (media.length
      ? act('sendMediaGroup', { chat_id, media: [...media], caption: text, entities, ...answered }, done)
      : act('sendMessage', { chat_id, text, entities, ...answered }, done)))
  }

  return async function submit() {
    if (!hasContent(draft.store.getState()) || (isBusy() && !leaving.length)) return
    leaving.push(draft.take())
    if (leaving.length > 1) return // its turn comes
    while (leaving.length && (await deliver(leaving[0]))) leaving.shift()
    for (const content of leaving.splice(0).toReversed()) draft.putBack(content)
  }
}
