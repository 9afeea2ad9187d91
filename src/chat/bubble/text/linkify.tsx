import type { MouseEvent, ReactNode } from 'react'

import { splitLinks } from './links.ts'

/** A text with its links to press; the shell hands them to the system's browser. */
export function linkify(text: string): ReactNode {
  const spans = splitLinks(text)
  if (spans.length === 1 && !spans[0].url) return text
  return spans.map(({ text: piece, url }, index) =>
    url ? (
      <a
        key={index}
        href={url}
        target="_blank"
        rel="noreferrer"
        tabIndex={-1}
        draggable={false}
        onClick={forLinkAlone}
      >
        {piece}
      </a>
    ) : (
      piece
    ),
  )
}

/** The bubble around it must not take the press as its own. */
const forLinkAlone = (event: MouseEvent) => event.stopPropagation()
