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

    /** Empties the composer for what is on its way. Files don't go with a change, and stay. */
    take(): Content {
      const content = store.getState()
      store.setState(content.editing ? { ...before, media: content.media } : EMPTY)
      before = EMPTY
      return content
    },

    /** What could not be sent comes back, before whatever was written meanwhile. */
    putBack(content: Content) {
      const now = store.getState()
      if (content.editing) {
        if (begun(now)) return // the message itself still has its words
        before = now
        store.setState({ ...content, media: now.media })
      } else if (now.editing) before = joined(content, before)
      else store.setState(joined(content, now))
    },
  }
}

const joined = (first: Content, second: Content): Content => ({
  text: [first.text, second.text].filter(Boolean).join('\n'),
  bold: first.bold || second.bold,
  media: [...first.media, ...second.media],
  replyTo: first.replyTo ?? second.replyTo,
  editing: null,
})
