type Description = {
  title: string
  description: string
  siteName: string
  isVideo: boolean
  image?: string
}

/** What a page says about itself in its head. */
export function describe(html: string): Description {
  const { facts, title: bareTitle } = read(html)
  const first = (...names: string[]) => names.map((name) => facts.get(name)).find(Boolean)
  const title = first('og:title', 'twitter:title') ?? bareTitle
  const image = first('og:image:secure_url', 'og:image', 'og:image:url', 'twitter:image', 'twitter:image:src')
  return {
    title: cut(title, 240),
    description: cut(first('og:description', 'twitter:description', 'description') ?? '', 400),
    siteName: cut(first('og:site_name', 'application-name') ?? '', 80),
    isVideo: Boolean(
      first('og:type')?.startsWith('video') || first('og:video', 'og:video:url', 'og:video:secure_url'),
    ),
    ...(image && { image }),
  }
}

const OPENING = /<(?:!--|(script|style|noscript|template|title|meta)\b)/gi
// a value in quotes may hold the sign that ends a tag; there is one way only to read each sign, or it would take ages
const REST_OF_TAG = /(?:[^>=]|=(?!\s*["'])|=\s*(?:"[^"]*"|'[^']*'))*>/y
const ATTRIBUTE = /([\w:-]{1,40})\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s"'>]+))/g

/**
 * Walks through the page once. Where something is opened and never closed, the rest of the page belongs to it: to look
 * for the end again at every further opening would take minutes on a page that is made for that.
 */
function read(html: string) {
  const facts = new Map<string, string>()
  let title = ''
  let at = 0
  const upTo = (end: RegExp) => {
    end.lastIndex = at
    const found = end.exec(html)
    const passed = html.slice(at, found?.index)
    at = found ? end.lastIndex : html.length
    return found ? passed : ''
  }

  while (at < html.length) {
    OPENING.lastIndex = at
    const opening = OPENING.exec(html)
    if (!opening) break
    at = OPENING.lastIndex
    const name = opening[1]?.toLowerCase()
    if (!name) {
      upTo(/-->/g)
      continue
    }
    REST_OF_TAG.lastIndex = at
    const [rest] = REST_OF_TAG.exec(html) ?? []
    if (!rest) break
    at = REST_OF_TAG.lastIndex
    if (name === 'meta') note(rest)
    else {
      const text = upTo(new RegExp(`</${name}\\s*>`, 'gi'))
      if (name === 'title') title ||= plain(text)
    }
  }
  return { facts, title }

  function note(meta: string) {
    const attributes = new Map<string, string>()
    for (const [, name, double, single, bare] of meta.matchAll(ATTRIBUTE)) {
      attributes.set(name.toLowerCase(), double ?? single ?? bare ?? '')
    }
    const name = (attributes.get('property') ?? attributes.get('name') ?? '').toLowerCase()
    const content = plain(attributes.get('content') ?? '')
    if (name && content && !facts.has(name)) facts.set(name, content)
  }
}

/** The encoding that the answer's header names, else the page itself. */
export function decode(bytes: Uint8Array, type: string) {
  const start = new TextDecoder('latin1').decode(bytes.subarray(0, 2048))
  const name = /charset\s*=\s*["']?([\w-]+)/i
  try {
    return new TextDecoder((name.exec(type) ?? name.exec(start))?.[1] ?? 'utf-8').decode(bytes)
  } catch {
    return new TextDecoder().decode(bytes)
  }
}

const named: Record<string, string> = {
  amp: '&',
  lt: '<',
  gt: '>',
  quot: '"',
  apos: "'",
  nbsp: ' ',
  laquo: '«',
  raquo: '»',
  ldquo: '“',
  rdquo: '”',
  lsquo: '‘',
  rsquo: '’',
  ndash: '–',
  mdash: '—',
  hellip: '…',
  middot: '·',
  bull: '•',
  copy: '©',
  reg: '®',
  trade: '™',
}

function plain(text: string) {
  return text
    .replace(/&(?:#x([0-9a-f]{1,6})|#(\d{1,7})|(\w{2,8}));/gi, (whole, hex, decimal, name) => {
      if (name) return named[name] ?? named[name.toLowerCase()] ?? whole
      const code = hex ? parseInt(hex, 16) : Number(decimal)
      return code <= 0x10ffff ? String.fromCodePoint(code) : ' '
    })
    .replace(/\s+/g, ' ')
    .trim()
}

/** Never through the middle of a letter that takes two units. */
const cut = (text: string, most: number) => text.slice(0, most).replace(/[\uD800-\uDBFF]$/, '')
