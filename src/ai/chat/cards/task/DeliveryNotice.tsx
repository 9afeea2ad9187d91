/*
 * Tells in one line how the delivery of a finished task's text and image goes, and offers to try
 * again what failed. Text comes before the image in the wording, but the retry buttons are decided
 * one by one, so both can be there at once. With nothing to report it renders nothing.
 */
import { alertCircleOutline, refresh } from 'ionicons/icons'
import { useTranslation } from '../../../../i18n/index.ts'
import { Button, Icon, Spinner } from '../../../../ui/index.ts'
import card from '../card.module.css'
import type { BrainTaskCardProps } from './BrainTaskCard.tsx'
import css from './DeliveryNotice.module.css'

/** A task is over, and what it made is not in the chat yet. */
export function DeliveryNotice({
  imageDelivery,
  onRetryImage,
  textDeliveryPending = false,
  textDeliveryFailed = false,
  onRetryText,
}: BrainTaskCardProps) {
  const { t } = useTranslation()
  // Other delivery states count as no news about the image.
  const image =
    imageDelivery === 'delivering' || imageDelivery === 'retrying' || imageDelivery === 'unavailable'
      ? imageDelivery
      : undefined
  if (!image && !textDeliveryPending && !textDeliveryFailed) return null
  // Text that is still on its way keeps the spinner turning even if the image has failed: the line
  // then speaks of the text, while the button to retry the image is already there.
  const isStuck = textDeliveryFailed || (!textDeliveryPending && image === 'unavailable')

  return (
    <div className={css.notice}>
      {isStuck ? <Icon icon={alertCircleOutline} className={css.stuck} /> : <Spinner size={16} />}
      <p role="status">
        {textDeliveryFailed
          ? t('brainTask.textDeliveryUnavailable')
          : textDeliveryPending
            ? t('brainTask.textDeliveryPending')
            : image && t(`brainTask.imageDelivery.${image}`)}
      </p>
      <div className={css.again}>
        {textDeliveryFailed && onRetryText && (
          <Button look="plain" icon={refresh} className={card.link} onPress={onRetryText}>
            {t('brainTask.retryTextDelivery')}
          </Button>
        )}
        {image === 'unavailable' && onRetryImage && (
          <Button look="plain" icon={refresh} className={card.link} onPress={onRetryImage}>
            {t('brainTask.retryImageDelivery')}
          </Button>
        )}
      </div>
    </div>
  )
}
