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

const emojiOf = (label: string) => /^\p{RGI_Emoji}/v.exec(label)?.[0]

/** Half a letter would show as a question mark. */
const initials = (label: string) =>
  label
    .slice(0, 2)
    .replace(/[\uD800-\uDBFF]$/, '')
    .toUpperCase()

export function Avatar({ label, uri, size = 54, online = false, backgroundColor, ringColor }: Props) {
  const [failed, setFailed] = useState<string>()
  const emoji = emojiOf(label)
  const style: CSSProperties & Record<`--${string}`, string | undefined> = {
    '--size': `${size}px`,
    '--disc': backgroundColor,
    '--ring': ringColor,
  }

  return (
    <span className={online ? `${css.avatar} ${css.online}` : css.avatar} style={style} aria-hidden>
      <span className={emoji ? css.emoji : css.disc}>{emoji ?? initials(label)}</span>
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
