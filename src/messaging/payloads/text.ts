// What is sealed for a text: the text itself, with one line in front when it was forwarded.
import type { ForwardedFrom } from '../types.ts'

const HEADER = 'Переслано от '

/** A name may hold line feeds; in the header line they would cut it off. */
export function cleanSenderName(name: string): string {
  return name.replace(/\s+/g, ' ').trim()
}

export function writeForwardedText(text: string, forwardedFrom: ForwardedFrom): string {
  const name = cleanSenderName(forwardedFrom.senderName)
  return name ? `${HEADER}${name}\n${text}` : text
}

export function parseForwardedText(payload: string): { text: string; forwardedFrom: ForwardedFrom } | null {
  const end = payload.indexOf('\n')
  if (end < 0 || !payload.startsWith(HEADER)) return null
  const senderName = payload.slice(HEADER.length, end).trim()
  return senderName ? { text: payload.slice(end + 1), forwardedFrom: { senderName } } : null
}
