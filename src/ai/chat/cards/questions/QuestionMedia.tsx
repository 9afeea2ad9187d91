/*
 * Turns the message ids of an option into a strip of tiles that can be pressed to open the photo
 * or video. QuestionMedia looks the ids up in the map of attachments, keeps images and videos, and
 * gives each one a Tile. A photo with a local copy shows as a picture, the rest show an icon, and
 * a press hands the whole message back to the caller.
 */
import { imageOutline, play } from 'ionicons/icons'
import { useTranslation } from '../../../../i18n/index.ts'
import type { Message } from '../../../../messaging/index.ts'
import { HapticPressable, Icon } from '../../../../ui/index.ts'
import css from './QuestionMedia.module.css'

export type QuestionAttachments = ReadonlyMap<string, Message>
type Props = {
  ids: readonly string[]
  attachments: QuestionAttachments | undefined
  onOpen: ((message: Message) => void) | undefined
}

/** The photos and videos of the room that an option is about. */
export function QuestionMedia({ ids, attachments, onOpen }: Props) {
  // An id that the map doesn't hold becomes an empty list, which flatMap drops, so a missing map
  // leaves no tiles.
  const messages = ids.flatMap((id) => attachments?.get(id) ?? [])
  const shown = messages.filter(({ kind }) => kind === 'image' || kind === 'video')
  if (!shown.length) return null
  return (
    <div className={css.strip}>
      {shown.map((message) => (
        <Tile key={message.id} message={message} onOpen={onOpen} />
      ))}
    </div>
  )
}

function Tile({ message, onOpen }: { message: Message; onOpen: Props['onOpen'] }) {
  const { t } = useTranslation()
  const { kind, attachment } = message
  const { localUri, caption, fileName, durationMs } = attachment ?? {}
  const isVideo = kind === 'video'
  return (
    <HapticPressable
      aria-label={t('brainTask.openMedia')}
      className={css.tile}
      disabled={!onOpen}
      onPress={() => onOpen?.(message)}
    >
      <span className={css.picture}>
        {!isVideo && localUri ? (
          <img src={localUri} alt="" draggable={false} />
        ) : (
          <Icon icon={isVideo ? play : imageOutline} size={24} />
        )}
        {isVideo && !!durationMs && <time>{lengthOf(durationMs)}</time>}
      </span>
      <span className={css.name}>
        {caption || fileName || t(isVideo ? 'brainTask.videoAttachment' : 'brainTask.imageAttachment')}
      </span>
    </HapticPressable>
  )
}

/**
 * Minutes aren't turned into hours and part of a second is cut off: 65,900 ms gives 1:05, and
 * 3,600,000 ms gives 60:00.
 */
const lengthOf = (ms: number) =>
  `${Math.floor(ms / 60_000)}:${String(Math.floor(ms / 1000) % 60).padStart(2, '0')}`
