const LONGEST = 12_000

/** What another program hands over in a link. Files that such a link names are never read. */
export function sharedText({ title, text, url }: Partial<Record<'title' | 'text' | 'url', string>>): string {
  const pieces = [title, text, url].map((piece) => piece?.trim()).filter(Boolean)
  const cut = [...new Set(pieces)].join('\n\n').slice(0, LONGEST)
  return cut.replace(/[\uD800-\uDBFF]$/, '') // half a sign is none
}
