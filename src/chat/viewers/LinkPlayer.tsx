import { openOutline } from 'ionicons/icons'
import { useEffect } from 'react'

import { sound } from '../../media/sound.ts'
import { MediaViewerShell, type Shown } from '../../media/viewer/MediaViewerShell.tsx'
import { videoProvider } from '../../messaging/index.ts'
import { usePreferences } from '../../page/preferences/index.ts'
import { linkPreviewCopy } from '../../ui/index.ts'
import css from './LinkPlayer.module.css'

/** A film of a known provider, in the provider's own player. */
export function LinkPlayer({ url, title, ...shown }: Shown & { url: string; title: string }) {
  const { language } = usePreferences()
  const { open } = linkPreviewCopy(language)
  useEffect(() => sound.take(() => {}), []) // a voice message doesn't talk into the film
  const leave = () => void window.open(url, '_blank', 'noreferrer')
  return (
    <MediaViewerShell
      {...shown}
      title={title}
      identity={url}
      actions={[{ id: 'source', label: open, icon: openOutline, closeViewer: true, onPress: leave }]}
    >
      {shown.visible && (
        <iframe
          className={css.player}
          src={videoProvider(url)?.embed}
          title={title}
          // oxlint-disable-next-line react/iframe-missing-sandbox -- of another origin, it can't take off what binds it
          sandbox="allow-scripts allow-same-origin allow-presentation"
          allow="fullscreen; encrypted-media; picture-in-picture"
          allowFullScreen
          referrerPolicy="strict-origin-when-cross-origin"
        />
      )}
      <a className={css.source} href={url} target="_blank" rel="noreferrer">
        {open}
      </a>
    </MediaViewerShell>
  )
}
