/*
 * Draws the content of one message: marks, styled text, media, inline buttons and the time. It
 * changes nothing itself; presses on media and buttons go up through onFile and onCallback. Both
 * kinds of button share useUnderWay, which marks them busy until the returned promise resolves.
 */
import { documentTextOutline, filmOutline, imageOutline, musicalNotesOutline } from 'ionicons/icons'
import { useState, type ReactNode } from 'react'
import type {
  CloudButton as KeyboardButton,
  CloudMedia,
  CloudMessage,
} from '../../../supabase/functions/_cloud/contract.ts'
import { chatDateLabel, messageTime } from '../../chat/timeline/rows/days.ts'
import { useTranslation } from '../../i18n/index.ts'
import { HapticPressable, Icon, type IconDrawing } from '../../ui/index.ts'
import css from './CloudMessageBody.module.css'
import { type Span, spansOf, webAddress } from './entities.ts'

type Props = {
  message: CloudMessage
  /**
   * Names the class of the bubble, so each value needs a class of the same name in the stylesheet.
   */
  look: 'own' | 'bot' | 'post'
  onFile: (fileId: string) => Promise<unknown>
  onCallback: (data: string) => Promise<unknown>
}

export function CloudMessageBody({ message, look, onFile, onCallback }: Props) {
  const { language } = useTranslation()
  const { text, media, reply_markup: markup, created_at, edited_at } = message
  return (
    <div className={css[look]}>
      {message.pinned && <p className={css.mark}>📌 Закреплено</p>}
      {message.reply_to_message_id && <p className={css.mark}>↳ Ответ на сообщение</p>}
      {text && <p className={css.text}>{spansOf(message).map(draw)}</p>}
      {media.map(({ file_id, type }) => (
        <MediaButton key={file_id} type={type} onPress={() => onFile(file_id)} />
      ))}
      {markup?.inline_keyboard && (
        <div className={css.keyboard}>
          {markup.inline_keyboard.map((row, index) => (
            <div key={index}>
              {row.map((button, place) => (
                <InlineButton key={place} button={button} onCallback={onCallback} />
              ))}
            </div>
          ))}
        </div>
      )}
      <time dateTime={created_at} className={css.time}>
        {chatDateLabel(created_at, language)}, {messageTime({ createdAt: created_at }, language)}
        {edited_at && ' · изменено'}
      </time>
    </div>
  )
}

function draw({ text, styles, url }: Span, index: number): ReactNode {
  // Each style name doubles as a class name; a span that is both bold and a link gets the two
  // classes joined by a space.
  const looks = [...styles].map((style) => css[style]).join(' ')
  // Unstyled text goes back as a bare string, which React accepts in a list without a key.
  if (!looks) return text
  return url ? (
    <a key={index} href={url} title={url} target="_blank" rel="noreferrer" className={looks}>
      {text}
    </a>
  ) : (
    <span key={index} className={looks}>
      {text}
    </span>
  )
}

const FILE = { icon: documentTextOutline, name: 'Файл' }
const SOUND = { icon: musicalNotesOutline, name: 'Аудио' }
/**
 * The record is partial, so a lookup may find nothing: a document, for one, has no entry and falls
 * back to FILE.
 */
const kinds: Partial<Record<string, { icon: IconDrawing; name: string }>> = {
  photo: { icon: imageOutline, name: 'Изображение' },
  video: { icon: filmOutline, name: 'Видео' },
  audio: SOUND,
  voice: SOUND,
}

function MediaButton({ type, onPress }: { type: CloudMedia['type']; onPress: () => Promise<unknown> }) {
  const { isUnderWay, run } = useUnderWay(onPress)
  const { icon, name } = kinds[type] ?? FILE
  return (
    <HapticPressable className={css.media} aria-busy={isUnderWay} onPress={run}>
      <span>
        <Icon icon={icon} />
      </span>
      {name} · открыть
    </HapticPressable>
  )
}

function InlineButton({
  button: { text, url, callback_data = '' },
  onCallback,
}: {
  button: KeyboardButton
  onCallback: Props['onCallback']
}) {
  const { isUnderWay, run } = useUnderWay(async () => {
    // An address takes precedence over callback data, and one that webAddress turns down does
    // nothing. window.open runs before the first await, still within the press, as popup blockers
    // demand.
    if (!url) await onCallback(callback_data)
    else if (webAddress(url)) window.open(url, '_blank', 'noreferrer')
  })
  return (
    <HapticPressable aria-busy={isUnderWay} title={url} onPress={run}>
      {text}
    </HapticPressable>
  )
}

/** A button that shows for as long as it takes that it was pressed. */
function useUnderWay(work: () => Promise<unknown>) {
  const [isUnderWay, setIsUnderWay] = useState(false)
  async function start() {
    // A second press while the first is under way is dropped, so one callback or download isn't
    // started twice from the same button.
    if (isUnderWay) return
    setIsUnderWay(true)
    await work()
    setIsUnderWay(false)
  }
  return { isUnderWay, run: () => void start() }
}
