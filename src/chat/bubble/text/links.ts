export type LinkSpan = {
  text: string
  /** Where a press on it leads. */
  url?: string
}

const ADDRESS = /(?:https?:\/\/|www\.)[^\s<>()]+/
// A label ends in a letter or digit, so that "a-." is no part of a domain.
const LABEL = /[a-z\d](?:[a-z\d-]{0,61}[a-z\d])?/.source
const BARE_DOMAIN = `(?:${LABEL}\\.)+[a-z]{2,}(?:\\/[^\\s<>()]*)?`
// Labels that end in no domain are passed over together: a search that began anew behind each of their dots would take
// minutes for a text made of them. An address may still begin within one.
const DEAD_END = `(?:${LABEL}(?<!www)\\.)+`
const LINK = new RegExp(`(${ADDRESS.source}|${BARE_DOMAIN})|${DEAD_END}`, 'gi')
/** Belongs to the sentence, not to the link that ends it. */
const TAIL = '.,!?;:)]}'

/** Cuts a text into links and what lies between them; joined together they are the text again. */
export function splitLinks(text: string): LinkSpan[] {
  const spans: LinkSpan[] = []
  let end = 0
  const add = (span: LinkSpan) => span.text && spans.push(span)
  for (const { 1: match, index } of text.matchAll(LINK)) {
    if (!match) continue
    add({ text: text.slice(end, index) })
    let length = match.length
    while (length && TAIL.includes(match[length - 1])) length -= 1
    const link = match.slice(0, length)
    add({ text: link, url: normalizeLinkUrl(link) })
    add({ text: match.slice(length) })
    end = index + match.length
  }
  add({ text: text.slice(end) })
  return spans.length ? spans : [{ text }]
}

export function normalizeLinkUrl(text: string): string {
  const link = text.trim()
  return /^https?:\/\//i.test(link) ? link : `https://${link}`
}
