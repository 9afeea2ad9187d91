export type LinkSpan = {
  text: string
  /** Where a press on it leads. */
  url?: string
}

const ADDRESS = /(?:https?:\/\/|www\.)[^\s<>()]+/
// A label ends in a letter or digit, so that "a-." is no part of a domain.
const BARE_DOMAIN = /(?:[a-z\d](?:[a-z\d-]{0,61}[a-z\d])?\.)+[a-z]{2,}(?:\/[^\s<>()]*)?/
const LINK = new RegExp(`${ADDRESS.source}|${BARE_DOMAIN.source}`, 'gi')
/** Belongs to the sentence, not to the link that ends it. */
const TAIL = /[.,!?;:)\]}]+$/

/** Cuts a text into links and what lies between them; joined together they are the text again. */
export function splitLinks(text: string): LinkSpan[] {
  const spans: LinkSpan[] = []
  let end = 0
  const add = (span: LinkSpan) => span.text && spans.push(span)
  for (const { 0: match, index } of text.matchAll(LINK)) {
    add({ text: text.slice(end, index) })
    const tail = TAIL.exec(match)?.[0] ?? ''
    const link = match.slice(0, match.length - tail.length)
    add({ text: link, url: normalizeLinkUrl(link) })
    add({ text: tail })
    end = index + match.length
  }
  add({ text: text.slice(end) })
  return spans.length ? spans : [{ text }]
}

export function normalizeLinkUrl(text: string): string {
  const link = text.trim()
  return /^https?:\/\//i.test(link) ? link : `https://${link}`
}
