/*
 * Draws a text as paragraphs, headings, lists, quotes and code. The text is cut into blocks first,
 * then a block's text into bold, code and plain spans, and links are looked for last, within a
 * span.
 */
import { Fragment } from 'react'

import { inlineSpans, parseMessageBlocks, type MessageBlock } from './blocks.ts'
import css from './FormattedMessageText.module.css'
import { linkify } from './linkify.tsx'

/** What agents write. */
export function FormattedMessageText({ text }: { text: string }) {
  return (
    <div className={css.blocks}>
      {parseMessageBlocks(text).map((block, index) => (
        <Block key={index} block={block} />
      ))}
    </div>
  )
}

function Block({ block: { kind, text, level, marker } }: { block: MessageBlock }) {
  // Code leaves before the inline step, so marks and addresses in it stay as they were written.
  if (kind === 'code') return <pre className={css.codeBlock}>{text}</pre>
  return (
    <p className={kind === 'heading' ? css[`heading${level}`] : css[kind]}>
      {marker && <b>{marker}</b>}
      <span>
        <InlineFormattedText text={text} />
      </span>
    </p>
  )
}

function InlineFormattedText({ text }: { text: string }) {
  return inlineSpans(text).map(({ text: piece, style }, index) => {
    // Fragment can carry the key, so plain pieces need no element of their own.
    const Style = style === 'code' ? 'code' : style === 'bold' ? 'b' : Fragment
    return <Style key={index}>{linkify(piece)}</Style>
  })
}
