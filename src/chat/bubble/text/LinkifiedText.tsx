import type { MouseEvent } from 'react'

import { splitLinks } from './links.ts'

/** The shell hands links to the system's browser. */
export function LinkifiedText({ text }: { text: string }) {
  return splitLinks(text).map(({ text: piece, url }, index) =>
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
