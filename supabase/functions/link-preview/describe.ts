type Description = {
  title: string
  description: string
  siteName: string
  isVideo: boolean
  image?: string
}

/** What a page says about itself in its head. */
export function describe(html: string): Description {
  const head = html.replace(/<(script|style|noscript|template)\b.*?<\/\1\s*>|<!--.*?-->/gis, ' ')
  const facts = new Map<string, string>()
  for (const [tag] of head.matchAll(/<meta\b(?:[^>"']|"[^"]*"|'[^']*')*>/gi)) {
    const attributes = new Map<string, string>()
    for (const [, name, , double, single, bare] of tag.matchAll(
      /([\w:-]+)\s*=\s*("([^"]*)"|'([^']*)'|([^\s"'>]+))/g,
    )) {
      attributes.set(name.toLowerCase(), double ?? single ?? bare ?? '')
    }
    const name = (attributes.get('property') ?? attributes.get('name') ?? '').toLowerCase()
    const content = plain(attributes.get('content') ?? '')
    if (name && content && !facts.has(name)) facts.set(name, content)
  }
  const first = (...names: string[]) => names.map((name) => facts.get(name)).find(Boolean)
  const title =
    first('og:title', 'twitter:title') ?? plain(/<title[^>]*>(.*?)<\/title/is.exec(head)?.[1] ?? '')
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
