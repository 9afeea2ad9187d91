import { useState, type CSSProperties } from 'react'
import css from './Avatar.module.css'

type Props = {
  label: string
  uri?: string | undefined
  size?: number
  online?: boolean
  backgroundColor?: string | undefined
  ringColor?: string | undefined
}

/** Signed addresses of one picture differ in their query only. */
function stableImageCacheKey(url: string): string {
  return /^https?:\/\//i.test(url) ? url.replace(/[?#].*$/s, '') : url
}

/** Half an emoji would show as a question mark. */
const initials = (label: string) =>
  label
    .slice(0, 2)
    .replace(/[\uD800-\uDBFF]$/, '')
    .toUpperCase()

export function Avatar({ label, uri, size = 54, online = false, backgroundColor, ringColor }: Props) {
  const [failed, setFailed] = useState<string>()
  const style: CSSProperties & Record<`--${string}`, string | undefined> = {
    '--size': `${size}px`,
    '--disc': backgroundColor,
    '--ring': ringColor,
  }

  return (
    <span className={online ? `${css.avatar} ${css.online}` : css.avatar} style={style} aria-hidden>
      <span className={css.disc}>{initials(label)}</span>
      {uri && uri !== failed && (
        <img
          // A new signature for the same picture must not blink; another person's picture must not linger.
          key={stableImageCacheKey(uri)}
          src={uri}
          alt=""
          draggable={false}
          onError={() => setFailed(uri)}
        />
      )}
    </span>
  )
}
