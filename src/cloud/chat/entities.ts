// Texts of bots and channels are formatted by lists of stretches. They come from strangers and may lie anywhere.
import type { CloudMessage, CloudMessageEntity } from '../../../supabase/functions/_cloud/contract.ts'

type Formatted = Pick<CloudMessage, 'text' | 'entities'>
export type Span = { text: string; styles: ReadonlySet<CloudMessageEntity['type']>; url?: string | undefined }

/** Nothing but web pages may be opened from a message. */
export const webAddress = (url: string | undefined) => (url && /^https?:\/\//i.test(url) ? url : undefined)

/** The text in pieces, each of which looks the same from its start to its end. */
export function spansOf({ text, entities }: Formatted): Span[] {
  const stretches = entities.flatMap(({ type, offset, length, url }) => {
    if (!Number.isInteger(offset) || !Number.isInteger(length)) return []
    const [start, end] = [Math.max(0, offset), Math.min(text.length, offset + length)]
    return start < end ? [{ type, start, end, url: webAddress(url) }] : []
  })
  const cuts = new Set([0, text.length, ...stretches.flatMap(({ start, end }) => [start, end])])
  const places = [...cuts].toSorted((a, b) => a - b)
  return places.slice(1).map((end, index) => {
    const start = places[index]
    const over = stretches.filter((stretch) => stretch.start <= start && stretch.end >= end)
    return {
      text: text.slice(start, end),
      styles: new Set(over.map(({ type }) => type)),
      url: over.find(({ type }) => type === 'link')?.url,
    }
  })
}

export const isAllBold = ({ text, entities }: Formatted) => entities.some(isBoldOver(text))

const isBoldOver = (text: string) => (entity: CloudMessageEntity) =>
  entity.type === 'bold' && entity.offset <= 0 && entity.length >= text.length

/** The formatting of a message whose text was changed in one place: what lies around that place moves along. */
export function formattingAfterEdit(before: Formatted, text: string): CloudMessageEntity[] {
  const added = text.length - before.text.length
  let start = 0
  while (start < Math.min(before.text.length, text.length) && before.text[start] === text[start]) start += 1
  let end = before.text.length
  while (end > start && end + added > start && before.text[end - 1] === text[end + added - 1]) end -= 1

  return before.entities.flatMap((entity) => {
    if (isBoldOver(before.text)(entity)) return [] // it has a switch of its own
    const from = entity.offset
    const to = from + entity.length
    const offset = from >= end ? from + added : from <= start ? from : end + added
    const until = to <= start ? to : to >= end ? to + added : start
    return until > offset ? [{ ...entity, offset, length: until - offset }] : []
  })
}
