// The light formatting of agents' texts: fences, headings, lists, quotes.

export type MessageBlock = {
  kind: 'paragraph' | 'code' | 'heading' | 'bullet' | 'number' | 'quote'
  text: string
  level?: 1 | 2 | 3
  marker?: string
}

const LONGEST_LABEL = 60

// "." stands for every character: a search that fails at one of them would begin anew at each blank before it.
const lineForms: readonly ((line: string) => MessageBlock | undefined)[] = [
  (line) => {
    const [, marks, text] = /^\s*(#{1,3})\s+(.+)$/s.exec(line) ?? []
    return text ? { kind: 'heading', text, level: marks.length as 1 | 2 | 3 } : undefined
  },
  (line) =>
    line.length <= LONGEST_LABEL && /^\s*[^:]+:$/.test(line) && line.trim() !== ':'
      ? { kind: 'heading', text: line.trim(), level: 3 }
      : undefined,
  (line) => {
    const [, text] = /^\s*[-*•]\s+(.+)$/s.exec(line) ?? []
    return text ? { kind: 'bullet', text, marker: '•' } : undefined
  },
  (line) => {
    const [, marker, text] = /^\s*(\d+[.)])\s+(.+)$/s.exec(line) ?? []
    return text ? { kind: 'number', text, marker } : undefined
  },
  (line) => {
    const [, text] = /^\s*>\s?(.+)$/s.exec(line) ?? []
    return text ? { kind: 'quote', text } : undefined
  },
]

/** Never empty: a text without any form is one paragraph. */
export function parseMessageBlocks(text: string): MessageBlock[] {
  const blocks: MessageBlock[] = []
  let paragraph: string[] = []
  let code: string[] = []
  let inCode = false

  function endParagraph() {
    const joined = paragraph.join(' ').trim()
    if (joined) blocks.push({ kind: 'paragraph', text: joined })
    paragraph = []
  }
  function endCode() {
    if (!code.length) return
    while (code.at(-1) === '') code.pop()
    blocks.push({ kind: 'code', text: code.join('\n') })
    code = []
  }

  for (const raw of text.split(/\r\n?|\n/)) {
    const line = raw.trimEnd()
    if (/^\s*```/.test(line)) {
      endParagraph()
      endCode()
      inCode = !inCode
    } else if (inCode) {
      code.push(raw)
    } else if (!line) {
      endParagraph()
    } else {
      const block = firstForm(line)
      if (block) {
        endParagraph()
        blocks.push(block)
      } else {
        paragraph.push(line.trim())
      }
    }
  }
  endParagraph()
  endCode()
  return blocks.length ? blocks : [{ kind: 'paragraph', text }]
}

function firstForm(line: string) {
  for (const form of lineForms) {
    const block = form(line)
    if (block) return block
  }
  return undefined
}

export type InlineSpan = { text: string; style?: 'bold' | 'code' }

const MARKED = /(\*\*[^*\n]+\*\*|__[^_\n]+__|`[^`\n]+`)/

/** Bold and code within a line; a leading "Word: " is bold where nobody set marks of his own. */
export function inlineSpans(text: string): InlineSpan[] {
  const hasMarks = /\*\*|__|`/.test(text)
  const marked = hasMarks ? text : text.replace(/^([^:\n]{2,32}:)(?=\s)/, '**$1**')
  return marked
    .split(MARKED)
    .filter(Boolean)
    .map((piece): InlineSpan => {
      if (!MARKED.test(piece)) return { text: piece }
      return piece.startsWith('`')
        ? { text: piece.slice(1, -1), style: 'code' }
        : { text: piece.slice(2, -2), style: 'bold' }
    })
}
