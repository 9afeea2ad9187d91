// What somebody is writing to a bot or for a channel, and the message that it answers or changes.
import { createStore } from 'zustand/vanilla'
import type { CloudMedia, CloudMessage } from '../../../supabase/functions/_cloud/contract.ts'
import { isAllBold } from './entities.ts'

export type Content = {
  text: string
  bold: boolean
  /** Uploaded already, and not yet part of a message. */
  media: readonly CloudMedia[]
  /** Never both. */
  replyTo: CloudMessage | null
  editing: CloudMessage | null
}

const EMPTY: Content = { text: '', bold: false, media: [], replyTo: null, editing: null }

export const LONGEST_TEXT = 4096
export const LONGEST_CAPTION = 1024

export function longest({ editing, media }: Content): number {
  const stands = editing ? editing.media : media
  return stands.length ? LONGEST_CAPTION : LONGEST_TEXT
}

export const hasContent = ({ text, media, editing }: Content) =>
  !!text.trim() || (!editing && media.length > 0)

export type CloudDraft = ReturnType<typeof createCloudDraft>

export function createCloudDraft() {
  const store = createStore<Content>(() => EMPTY)
  /** What stood here before an answer or a change was begun. */
  let before = EMPTY

  const begun = ({ replyTo, editing }: Content) => !!replyTo || !!editing

  return {
    store,
    type: (text: string) => store.setState({ text }),
    toggleBold: () => store.setState(({ bold }) => ({ bold: !bold })),
    attach: (media: readonly CloudMedia[]) => store.setState({ media }),

    reply(message: CloudMessage) {
      const now = store.getState()
      if (!begun(now)) before = now
      store.setState({ ...(now.editing ? before : now), replyTo: message, editing: null })
    },

    edit(message: CloudMessage) {
      const now = store.getState()
      if (!begun(now)) before = now
      store.setState({ text: message.text, bold: isAllBold(message), replyTo: null, editing: message })
    },

    /** Back to what was there before; files that were added since stay. */
    cancel() {
      store.setState(({ media }) => ({ ...before, media }))
      before = EMPTY
    },

    /** Takes away what has been sent, and nothing that was written meanwhile. */
    sent(content: Content) {
      const now = store.getState()
      if (now.editing !== content.editing) {
        if (!content.editing) before = EMPTY // what was pushed aside is what has just gone
        return
      }
      if (content.editing) store.setState({ ...before, media: now.media })
      else {
        const text = now.text.startsWith(content.text) ? now.text.slice(content.text.length) : now.text
        const replyTo = now.replyTo === content.replyTo ? null : now.replyTo
        store.setState({ ...EMPTY, text, replyTo })
      }
      before = EMPTY
    },
  }
}
