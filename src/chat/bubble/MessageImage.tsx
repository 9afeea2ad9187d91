/*
 * Shows a message's photo from its local address, with a skeleton over it until the picture counts
 * as ready. Readiness comes from the load event, from what `pictures` remembers, or from a
 * timeout. A load error puts a still skeleton with a label in the photo's place.
 */
import { imageOutline } from 'ionicons/icons'
import { useEffect, useState } from 'react'

import { MediaLoadingSkeleton } from '../../media/MediaLoadingSkeleton.tsx'
import type { Message } from '../../messaging/index.ts'
import { useChat } from '../useChat.ts'
import css from './MessageImage.module.css'
import { SteadyImage } from './SteadyImage.tsx'

/** Some pictures never tell that they have loaded. */
const LATEST_MS = 2600

/** The photo of a message, in a frame that others have given their size. */
export function MessageImage({ message: { id, attachment } }: { message: Message }) {
  const { pictures } = useChat()
  const uri = attachment?.localUri
  const [ended, setEnded] = useState<{ uri: string; broken: boolean }>()
  // An outcome holds for one address only, so a failure under the earlier address doesn't hide the
  // picture at the new one.
  const now = ended?.uri === uri ? ended : undefined
  const wasReady = !!ended && !ended.broken // under an earlier address
  const isReady = !!uri && (!!now || wasReady || pictures.wasShown(uri))

  useEffect(() => {
    if (!uri || isReady) return undefined
    // Counts as loaded although no size was measured; a real load or error that comes later still
    // overwrites it.
    const late = setTimeout(() => setEnded({ uri, broken: false }), LATEST_MS)
    return () => clearTimeout(late)
  }, [uri, isReady])

  if (!uri || now?.broken) {
    const isComing = !uri && !!attachment?.encryptedPath && !attachment.isBroken
    return <MediaLoadingSkeleton icon={imageOutline} still={!isComing} {...(!isComing && unavailable)} />
  }
  return (
    <>
      <SteadyImage
        className={css.picture}
        src={uri}
        onLoad={({ currentTarget: { naturalWidth: width, naturalHeight: height } }) => {
          pictures.measure(id, { width, height })
          pictures.isShown(uri)
          setEnded({ uri, broken: false })
        }}
        onError={() => setEnded({ uri, broken: true })}
      />
      {!isReady && <MediaLoadingSkeleton icon={imageOutline} />}
    </>
  )
}

const unavailable = { label: 'Фото недоступно' }
