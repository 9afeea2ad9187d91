/*
 * Warns when a picture result can't be had or the list of results can't be read, and offers a
 * retry. Both come from the room's pictures store; the caller passes in the tasks whose cards are
 * on show, so that one failure isn't reported twice.
 */
import { alertCircleOutline, refresh } from 'ionicons/icons'
import { useStore } from 'zustand'
import { useTranslation } from '../../../i18n/index.ts'
import { Button, Icon } from '../../../ui/index.ts'
import card from '../cards/card.module.css'
import css from '../cards/task/DeliveryNotice.module.css'
import type { OpenAiRoom } from './openAiRoom.ts'

/** Pictures that don't come into the chat, as far as no card of their task says so. */
export function PicturesNotice({ room, told }: { room: OpenAiRoom; told: ReadonlySet<string> }) {
  const { t } = useTranslation()
  const { tasks, isListUnavailable } = useStore(room.pictures.store)
  // With 'a' and 'b' unavailable and only 'a' told, 'b' still brings up the notice. A missing
  // picture takes precedence over an unreadable list in both texts below.
  const isMissing = [...tasks].some(([taskId, status]) => status === 'unavailable' && !told.has(taskId))
  if (!isMissing && !isListUnavailable) return null
  return (
    <div className={css.notice}>
      <Icon icon={alertCircleOutline} className={css.stuck} />
      <p role="status">
        {t(isMissing ? 'brainTask.imageResultsUnavailable' : 'brainTask.resultDiscoveryUnavailable')}
      </p>
      <div className={css.again}>
        <Button look="plain" icon={refresh} className={card.link} onPress={() => room.pictures.retry()}>
          {t(isMissing ? 'brainTask.retryImageDelivery' : 'brainTask.retryResultDiscovery')}
        </Button>
      </div>
    </div>
  )
}
