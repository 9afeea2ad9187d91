// The plain form of everything that is sealed into a message.
import type { Attachment, BrowserAction, ForwardedFrom, MessageAgent } from '../types.ts'
import { agentPreview, parseAgentText, writeAgentText, type AgentText } from './agent.ts'
import { parseAttachment, writeAttachment, type AttachmentPayload } from './attachment.ts'
import { parseForwardedText, writeForwardedText } from './text.ts'

export type { AttachmentPayload } from './attachment.ts'
export { removeAlbumMembers, withoutMembers } from './albums.ts'
export { validFileChunks, validFileName } from './file.ts'

export function serializeTextPayload(
  text: string,
  forwardedFrom?: ForwardedFrom,
  agent?: MessageAgent,
  browserAction?: BrowserAction,
  activity?: 'thinking',
): string {
  if (agent) return writeAgentText({ text, agent, activity, browserAction })
  return forwardedFrom ? writeForwardedText(text, forwardedFrom) : text
}

export function serializeAttachmentPayload(
  attachment: Attachment,
  forwardedFrom?: ForwardedFrom,
  agent?: MessageAgent,
): string {
  return writeAttachment(attachment, forwardedFrom, agent)
}

export type Payload =
  | { form: 'attachment'; attachment: AttachmentPayload }
  | ({ form: 'agent' } & AgentText)
  | { form: 'text'; text: string; forwardedFrom?: ForwardedFrom }

/** Reads an opened message. What fails its checks is a plain text: nobody loses words over a broken record. */
export function parsePayload(plain: string): Payload {
  const value = parseJson(plain)
  const attachment = parseAttachment(value)
  if (attachment) return { form: 'attachment', attachment }
  const agent = parseAgentText(value)
  if (agent) return { form: 'agent', ...agent }
  return { form: 'text', ...(parseForwardedText(plain) ?? { text: plain }) }
}

/** The line that stands for a message in the list of chats. */
export function payloadPreview(payload: Payload): string {
  const text = payload.form === 'attachment' ? payload.attachment.label : payload.text
  const agent =
    payload.form === 'attachment' ? payload.attachment.agent : payload.form === 'agent' && payload.agent
  return agent ? agentPreview(agent, text) : text
}

function parseJson(text: string): unknown {
  if (!text.startsWith('{')) return undefined
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}
