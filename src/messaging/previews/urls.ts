// Which link of a text may get a card. Only public pages: an address inside somebody's own network must never
// be asked for by the service.

const OWN_NETWORKS = /(^|\.)(localhost|local|internal|lan|home|test|invalid|example|onion)$/
const LABEL = '[a-z0-9](?:[a-z0-9-]*[a-z0-9])?'
const PUBLIC_HOST = new RegExp(`^(?:${LABEL}\\.)+[a-z]{2,63}$`)

export function publicPreviewUrl(text: string): string | null {
  // oxlint-disable-next-line no-control-regex
  if (text.length > 2048 || /[\u0000-\u0020\u007f\\]/.test(text)) return null
  const url = URL.parse(text.startsWith('www.') ? `https://${text}` : text)
  if (url?.protocol !== 'https:' || url.username || url.password || url.port) return null
  // The port of the scheme itself disappears when an address is read.
  if (/^[^/]*\/\/[^/?#]*:\d*(?:[/?#]|$)/.test(text)) return null
  if (!PUBLIC_HOST.test(url.hostname) || OWN_NETWORKS.test(url.hostname)) return null
  url.hash = ''
  return url.href
}

export function firstPreviewUrl(text: string): string | null {
  const runs = text.slice(0, 16_000).match(/(?:https?:\/\/|www\.)[^\s<>]*/gi) ?? []
  for (const run of runs.slice(0, 12)) {
    const url = publicPreviewUrl(withoutEnd(run))
    if (url) return url
  }
  return null
}

/** Counted from behind: a search from the front takes a fifth of a second for thousands of exclamation marks. */
function withoutEnd(run: string): string {
  let end = run.length
  while (end && '.,!?;:)]}\'"»'.includes(run[end - 1])) end -= 1
  return run.slice(0, end)
}

type VideoProvider = { name: 'YouTube' | 'Vimeo' | 'Dailymotion'; embed: string }

export function videoProvider(address: string): VideoProvider | null {
  const href = publicPreviewUrl(address)
  if (!href) return null
  const { hostname, pathname, searchParams } = new URL(href)
  switch (hostname.replace(/^(?:www|m)\./, '')) {
    case 'youtube.com':
    case 'youtube-nocookie.com':
      return youtube(
        pathname === '/watch'
          ? searchParams.get('v')
          : /^\/(?:shorts|live|embed)\/([^/]+)\/?$/.exec(pathname)?.[1],
      )
    case 'youtu.be':
      return youtube(pathname.split('/')[1])
    case 'vimeo.com':
    case 'player.vimeo.com':
      return embedded(
        'Vimeo',
        /^\/(?:video\/)?(\d{1,15})\/?$/.exec(pathname),
        'https://player.vimeo.com/video/',
      )
    case 'dailymotion.com':
      return dailymotion(/^\/(?:embed\/)?video\/([a-z0-9]{5,20})\/?$/i.exec(pathname))
    case 'dai.ly':
      return dailymotion(/^\/([a-z0-9]{5,20})$/i.exec(pathname))
    default:
      return null
  }
}

const youtube = (id: string | null | undefined) =>
  embedded('YouTube', /^([\w-]{11})$/.exec(id ?? ''), 'https://www.youtube.com/embed/', '?playsinline=1')
const dailymotion = (match: RegExpExecArray | null) =>
  embedded('Dailymotion', match, 'https://www.dailymotion.com/embed/video/')

function embedded(name: VideoProvider['name'], match: RegExpExecArray | null, player: string, query = '') {
  return match && { name, embed: `${player}${match[1]}${query}` }
}
