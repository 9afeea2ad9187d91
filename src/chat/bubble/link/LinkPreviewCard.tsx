import { linkOutline, play } from 'ionicons/icons'
import { useEffect, useRef, useState, type MouseEvent } from 'react'

import { useMessenger, videoProvider, type LinkPreview, type Message } from '../../../messaging/index.ts'
import { usePreferences } from '../../../page/preferences/index.ts'
import { Icon, linkPreviewCopy } from '../../../ui/index.ts'
import { useChat } from '../../useChat.ts'
import css from './LinkPreviewCard.module.css'

/** Whoever scrolls past a link quickly asks nothing about it. */
const PASSING_MS = 150

type Props = { url: string; message: Message }

/** What a link leads to. As long as previews are switched off, nobody is asked about it. */
export function LinkPreviewCard(props: Props) {
  const { ready, linkPreviews } = usePreferences()
  const { previews } = useMessenger()
  return ready && linkPreviews && previews && <Card {...props} ask={previews.getLinkPreview} />
}

type Ask = (url: string, owner: string, message: Message) => Promise<LinkPreview | null>

/** Its size is settled before anything is known about the page, so that nothing moves when the answer comes. */
function Card({ url, message, ask }: Props & { ask: Ask }) {
  const { viewers } = useChat()
  const { language } = usePreferences()
  const card = useRef<HTMLAnchorElement>(null)
  const preview = usePreview(card, url, message, ask)
  const [brokenImage, setBrokenImage] = useState<string>()

  const copy = linkPreviewCopy(language)
  const provider = videoProvider(url)
  const host = new URL(url).hostname
  const isVideo = !!provider || !!preview?.isVideo
  const image = preview?.image !== brokenImage && preview?.image

  function press(event: MouseEvent) {
    event.stopPropagation() // the bubble around it must not take the press as its own
    if (!provider) return
    event.preventDefault()
    viewers.open({ kind: 'player', url, title: preview?.title || provider.name })
  }

  return (
    <a
      ref={card}
      href={url}
      target="_blank"
      rel="noreferrer"
      tabIndex={-1}
      draggable={false}
      className={provider ? css.video : css.card}
      aria-label={`${preview?.title || provider?.name || host}. ${copy.open}`}
      onClick={press}
    >
      <span className={css.words}>
        <b className={css.site}>{preview?.siteName || provider?.name || host}</b>
        <span className={preview ? css.about : css.unknown} dir="auto">
          {preview ? <b>{preview.title}</b> : preview === null ? copy.unavailable : copy.loading}
          {preview?.description && `\n${preview.description}`}
        </span>
      </span>
      {(image || isVideo || preview === undefined) && (
        <span className={css.cover}>
          {image && <img src={image} alt="" decoding="async" onError={() => setBrokenImage(image)} />}
          {isVideo ? (
            <Icon icon={play} className={css.play} />
          ) : (
            !image && <Icon icon={linkOutline} size={24} />
          )}
        </span>
      )}
    </a>
  )
}

/** Undefined until there is an answer; null when there is nothing to show. Asked for near the view only. */
function usePreview(card: { current: Element | null }, url: string, message: Message, ask: Ask) {
  const { userId } = useChat()
  const [preview, setPreview] = useState<LinkPreview | null>()
  const latest = useRef(message)
  useEffect(() => void (latest.current = message), [message])

  const isFound = !!preview
  useEffect(() => {
    if (isFound) return undefined
    let current = true
    let soon: ReturnType<typeof setTimeout> | undefined
    const watching = new IntersectionObserver(
      (changes) => {
        clearTimeout(soon)
        if (changes.at(-1)?.isIntersecting) soon = setTimeout(() => void load(), PASSING_MS)
      },
      { scrollMargin: '50%' },
    )
    async function load() {
      const found = await ask(url, userId, latest.current).catch(() => null)
      if (current) setPreview(found) // nothing found: asked again when it comes back into view
    }
    watching.observe(card.current!)
    return () => {
      current = false
      clearTimeout(soon)
      watching.disconnect()
    }
  }, [card, url, userId, ask, isFound])
  return preview
}
