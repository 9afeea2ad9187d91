// What the engine knows of each kind of message. The tables in `index.ts` name whatever a new kind lacks.
import type { Translate } from '../../i18n/index.ts'
import type { Attachment } from '../types.ts'

export type MessageRules = {
  /** A message as one line, in the reader's language. `text` is what was stored with it. */
  line: (text: string, t: Translate) => string
}

/** Fields of an attachment that only some kinds have. */
export type OwnFields = Pick<Attachment, 'album' | 'sticker' | 'videoNote' | 'fileName' | 'fileChunks'>

export type FileRules = MessageRules & {
  maxBytes: number
  maxDurationMs?: number
  /** Says in a sentence for people why this one can't be sent, where the two limits don't say it all. */
  refusal?: (attachment: Attachment) => string | undefined
  /** Stands in Russian in everybody's stored messages: a text that was written once can't be changed. */
  label: (attachment: Attachment) => string
  /** Just said or filmed: it doesn't wait behind larger files. */
  isRecording?: true
  /** Its own fields, as they are sealed. */
  seals?: (attachment: Attachment) => OwnFields
}

/** A kind as the service stores it. Stickers travel as images, and video notes as videos. */
export type CarrierRules = FileRules & {
  /** What a received message takes over of its payload, which a peer wrote. */
  takes?: (payload: OwnFields, messageId: string) => OwnFields
  /** Of the files in a chat, the lowest are fetched first. */
  fetchOrder: number
  /** Forwarding fetches the file first; of other kinds it must be here already. */
  fetchedToForward: boolean
}
