/*
 * Frames the task history in a room: a head with a button that closes it, and a button below that
 * loads further tasks. Both work on the room passed in and keep no state of their own, so the list
 * and its cursor stay with the room's following store.
 */
import { close, timeOutline } from 'ionicons/icons'
import { useStore } from 'zustand'
import { useTranslation } from '../../../i18n/index.ts'
import { Button, Icon, IconButton } from '../../../ui/index.ts'
import css from './History.module.css'
import type { OpenAiRoom } from './openAiRoom.ts'

/** Says what the cards below are, and puts them away again. */
export function HistoryHead({ room, isEmpty }: { room: OpenAiRoom; isEmpty: boolean }) {
  const { t } = useTranslation()
  return (
    <div className={isEmpty ? css.head : `${css.head} ${css.above}`}>
      <Icon icon={timeOutline} />
      <b>{t('brainTask.history')}</b>
      <IconButton icon={close} label={t('brainTask.hideHistory')} onPress={room.toggleHistory} />
    </div>
  )
}

export function MoreTasks({ room }: { room: OpenAiRoom }) {
  const { t } = useTranslation()
  const { following } = room
  const { cursor, isLoadingMore } = useStore(following.store)
  // Without a cursor there is no further page to ask for, so the button goes away.
  if (!cursor) return null
  return (
    <Button
      look="muted"
      busy={isLoadingMore}
      className={css.more}
      onPress={() => void following.loadMore().catch(() => {})}
    >
      {t('brainTask.more')}
    </Button>
  )
}
