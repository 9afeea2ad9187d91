const PAGE = 8000

/** A long text in pieces that are drawn quickly. No sign is cut in two. */
export function pagesOf(text: string): string[] {
  const signs = Array.from(text)
  return Array.from({ length: Math.ceil(signs.length / PAGE) }, (_, page) =>
    signs.slice(page * PAGE, (page + 1) * PAGE).join(''),
  )
}
