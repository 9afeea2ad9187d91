/*
 * Draws a file's card in a message, either at rest with its size or in transfer with percent,
 * bytes and a progress bar. The message gives the status and the last known progress, while the
 * transfer hook gives live figures that take precedence.
 */
import { arrowUp, close, documentOutline } from 'ionicons/icons'

import { useTransferProgress, type Attachment, type Message } from '../../messaging/index.ts'
import { Icon } from '../../ui/index.ts'
import css from './ChatFileCard.module.css'
import { formatFileBytes } from './fileBytes.ts'
import { shortFileName } from './shortFileName.ts'

/** A file and how far it has come. Always three lines high: nothing moves when a transfer begins or ends. */
export function ChatFileCard({ message }: { message: Message & { attachment: Attachment } }) {
  const { id, status, attachment } = message
  const { fileName, size, transferProgress = 0 } = attachment
  const transfer = useTransferProgress(id)
  // A message that is being sent counts as active even before the hook knows of a transfer. A
  // download is seen only through the hook.
  const active = status === 'sending' || !!transfer
  const isDownload = transfer?.direction === 'download'
  // A live fraction of 0 must win over the stored one, which `||` would not allow.
  const fraction = transfer?.fraction ?? transferProgress
  const way = isDownload ? 'Скачивание' : 'Отправка'
  // Rounded down, so 0.996 shows 99% and 100% waits until the fraction reaches 1, when the label
  // turns to finishing.
  const percent = Math.floor(fraction * 100)
  return (
    <span className={css.card}>
      <i className={active ? css.moving : css.sign}>
        <Icon icon={active ? (isDownload ? close : arrowUp) : documentOutline} size={active ? 18 : 22} />
      </i>
      <span className={css.words}>
        <b dir="auto" title={fileName}>
          {shortFileName(fileName || 'Файл')}
        </b>
        <span>
          {active
            ? `${percent}%${size ? ` · ${formatFileBytes(size * fraction)} / ${formatFileBytes(size)}` : ''}`
            : size
              ? formatFileBytes(size)
              : 'Открыть файл'}
        </span>
        {active ? (
          <span
            role="progressbar"
            aria-label={way}
            aria-valuemin={0}
            aria-valuemax={100}
            aria-valuenow={percent}
          >
            {fraction === 1 ? 'Завершение…' : way}
          </span>
        ) : (
          <span>Нажмите, чтобы открыть</span>
        )}
      </span>
    </span>
  )
}
