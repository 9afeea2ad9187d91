/*
 * Shows one photo, or steps through an album, inside the shared viewer frame. The index picks the
 * image, its own uri or else the leased one is drawn, and the same uri feeds the saving entry. The
 * canvas passes its two elements to giveIntoHands, which moves and zooms the photo outside React
 * and calls back to close or step. The menu entries for a message are built apart from the
 * component, because the video viewer uses them too.
 */
import { arrowUndoOutline, chevronBack, chevronForward, shareOutline, trashOutline } from 'ionicons/icons'
import { useEffect, useEffectEvent, useRef, useState } from 'react'

import { IconButton } from '../../ui/index.ts'
import { giveIntoHands } from './hands.ts'
import css from './ImageViewer.module.css'
import { useLease, type MediaLease, type TakeMedia } from './lease.ts'
import { MediaViewerShell, type MediaViewerAction, type Shown } from './MediaViewerShell.tsx'
import { Broken, Missing } from './Missing.tsx'
import { useSaving } from './useSaving.ts'

export type ImageViewerItem = {
  id: string
  /** Where it already stands on this computer. */
  uri?: string | undefined
  /**
   * False drops the delete entry from the menu, even when a delete callback is given.
   */
  canDelete: boolean
}

/** What can be done with a message on view, once the viewer is gone. */
export type MessageActions = {
  onReply?: ((id: string) => void) | undefined
  onForward?: ((id: string) => void) | undefined
  onDelete?: ((id: string) => void) | undefined
}

type Props = Shown &
  MessageActions & {
    images: readonly ImageViewerItem[]
    initialIndex?: number
    onLoadImage: TakeMedia<MediaLease>
  }

/** One photo, or those of an album. */
export function ImageViewer({ images, initialIndex = 0, onLoadImage, ...rest }: Props) {
  const { visible, onClose, onGone, ...actions } = rest
  // initialIndex counts at mount alone; a later change of the prop doesn't move the viewer.
  const [index, setIndex] = useState(initialIndex)
  // There has to be a photo at this index: its id is read in the next line, so an empty list would
  // throw.
  const image = images[index]
  const { lease, failed, retry } = useLease(image.id, onLoadImage)
  // A photo that already has a uri is drawn at once and keeps that uri when the lease arrives. The
  // lease is asked for in both cases, since a hook can't be skipped.
  const uri = image.uri ?? lease?.uri
  const saving = useSaving(uri)
  const isAlbum = images.length > 1

  // Held at both ends instead of going round: in an album of 3, a step of 1 from index 2 gives
  // min(2, 3) = 2, and nothing changes. Keys, swipes and buttons all come through here.
  const step = (by: number) => setIndex(Math.max(0, Math.min(images.length - 1, index + by)))
  // An effect event sees the index of the latest render, so the listener below needn't be attached
  // anew with each step.
  const pressKey = useEffectEvent(({ key, isComposing, altKey, metaKey }: KeyboardEvent) => {
    // Alt or Meta with the left arrow means the way back. That handler listens on the same window,
    // where stopPropagation doesn't hold off other listeners, so without this check the album
    // would step as well.
    if (isComposing || altKey || metaKey) return
    if (key === 'ArrowLeft') step(-1)
    if (key === 'ArrowRight') step(1)
  })
  useEffect(() => {
    if (!visible) return undefined
    const press = (event: KeyboardEvent) => pressKey(event)
    addEventListener('keydown', press, true)
    return () => removeEventListener('keydown', press, true)
  }, [visible])

  return (
    <MediaViewerShell
      visible={visible}
      onClose={onClose}
      onGone={onGone}
      title={isAlbum ? `${index + 1} из ${images.length}` : 'Фото'}
      identity={image.id}
      actions={[saving.action, ...messageActions(image, actions)]}
      error={saving.error}
      notice={saving.notice}
    >
      {uri ? (
        <DesktopImageCanvas key={image.id} uri={uri} onClose={onClose} onStep={step} />
      ) : (
        <Missing failed={failed} label="Не удалось загрузить фото. Повторить" retry={retry} />
      )}
      {isAlbum && (
        <>
          <IconButton
            icon={chevronBack}
            label="Предыдущее фото"
            className={css.before}
            disabled={index === 0}
            onPress={() => step(-1)}
          />
          <IconButton
            icon={chevronForward}
            label="Следующее фото"
            className={css.after}
            disabled={index === images.length - 1}
            onPress={() => step(1)}
          />
        </>
      )}
    </MediaViewerShell>
  )
}

/**
 * Turns the callbacks into menu entries bound to this message's id. All of them ask for the viewer
 * to close first.
 */
export function messageActions(
  { id, canDelete }: Pick<ImageViewerItem, 'id' | 'canDelete'>,
  { onReply, onForward, onDelete }: MessageActions,
): MediaViewerAction[] {
  const entries: (Omit<MediaViewerAction, 'onPress'> & { run: ((id: string) => void) | undefined })[] = [
    { id: 'reply', label: 'Ответить', icon: arrowUndoOutline, run: onReply },
    { id: 'forward', label: 'Поделиться', icon: shareOutline, run: onForward },
    {
      id: 'delete',
      label: 'Удалить',
      icon: trashOutline,
      danger: true,
      run: canDelete ? onDelete : undefined,
    },
  ]
  // An entry without a callback vanishes instead of standing there disabled. With onReply alone,
  // the list holds just the reply.
  return entries.flatMap(({ run, ...entry }) =>
    run ? [{ ...entry, closeViewer: true, onPress: () => run(id) }] : [],
  )
}

type CanvasProps = { uri: string; onClose: () => void; onStep: (by: number) => void }

/**
 * The caller keys this by image id, so another photo mounts a new canvas: zoom and the broken mark
 * start afresh, and the effect below may run once per mount.
 */
function DesktopImageCanvas({ uri, onClose, onStep }: CanvasProps) {
  const canvas = useRef<HTMLDivElement>(null)
  const photo = useRef<HTMLImageElement>(null)
  const [isBroken, setIsBroken] = useState(false)
  // The gestures are set up once but live through many renders. These two lead to the latest
  // callbacks; the first render's onStep would go on counting from the old index.
  const close = useEffectEvent(onClose)
  const step = useEffectEvent(onStep)
  useEffect(
    () =>
      giveIntoHands({
        canvas: canvas.current!,
        photo: photo.current!,
        close: () => close(),
        step: (by) => step(by),
      }),
    [],
  )
  return (
    <div
      ref={canvas}
      className={css.canvas}
      role="region"
      tabIndex={0}
      data-autofocus
      aria-label="Просмотр фото: клик — закрыть, двойной клик — масштаб, перетаскивание — перемещение"
    >
      <img
        ref={photo}
        src={uri}
        alt="Фото"
        hidden={isBroken}
        decoding="sync" // it stood in the chat a moment ago: no black window in between
        draggable={false}
        onError={() => setIsBroken(true)}
      />
      {isBroken && <Broken label="Фото недоступно" />}
    </div>
  )
}
