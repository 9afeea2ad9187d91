/*
 * Shows one past call as a list item with two separate presses: the wide part opens the chat, and
 * the button at its side calls back. Names and picture come from the chat, while direction,
 * outcome and kind of media come from the call and choose the label and icons. The button appears
 * where calls are available and is disabled during any call.
 */
import { arrowDownOutline, arrowUpOutline, callOutline, videocamOutline } from 'ionicons/icons'
import { useStore } from 'zustand'

import { useAuth } from '../../accounts/index.ts'
import { useTranslation } from '../../i18n/index.ts'
import type { Conversation } from '../../messaging/index.ts'
import { openChat, useRouter } from '../../page/navigation/index.ts'
import { Avatar, discColor, HapticPressable, Icon, IconButton } from '../../ui/index.ts'
import { useCalls } from '../CallProvider.tsx'
import { callHistoryLabelKey, isAlarming, type RecentCall } from '../history/entries.ts'
import css from './CallsTabScreen.module.css'

type Props = {
  call: RecentCall
  chat: Conversation
  disabled: boolean
  /**
   * The row doesn't wait for this promise, so a failure has to be dealt with by whoever passes the
   * function in.
   */
  onCallBack: (call: RecentCall) => Promise<void>
}

export function CallRow({ call, chat, disabled, onCallBack }: Props) {
  const { t, language } = useTranslation()
  const router = useRouter()
  const { store, nativeCallsAvailable } = useCalls()
  // Selects a boolean rather than the phase, so going from ringing to connected doesn't render
  // every row again.
  const isInCall = useStore(store, ({ phase }) => phase !== 'idle')
  const userId = useAuth().user?.id
  const { title, avatar, avatarUrl, members, type } = chat
  const label = t(callHistoryLabelKey(call.direction, call.outcome, call.mediaKind))
  // Just for the colour of the disc: a direct chat takes it from the other person's id, a group or
  // a chat without another member from the chat's id.
  const peer = type === 'direct' ? members.find(({ id }) => id !== userId) : undefined

  return (
    <li className={isAlarming(call) ? css.alarming : css.row}>
      <HapticPressable
        className={css.call}
        aria-label={`${title}, ${label}`}
        aria-description={t('navigation.openChat')}
        onPress={() => openChat(router, chat.id)}
      >
        <Avatar
          size={48}
          label={avatar || title}
          uri={avatarUrl}
          backgroundColor={discColor(peer?.id ?? chat.id)}
        />
        <span className={css.words}>
          <b>{title}</b>
          <small>
            <Icon icon={call.direction === 'outgoing' ? arrowUpOutline : arrowDownOutline} size={14} />
            {label}
          </small>
          <time dateTime={call.createdAt}>{timeOf(call, language)}</time>
        </span>
      </HapticPressable>
      {nativeCallsAvailable && (
        <IconButton
          icon={call.mediaKind === 'video' ? videocamOutline : callOutline}
          iconSize={22}
          label={`${t('callHistory.callback')}: ${title}`}
          className={css.back}
          disabled={disabled || isInCall}
          onPress={() => void onCallBack(call)}
        />
      )}
    </li>
  )
}

/**
 * Shared by all rows, since making a formatter costs far more than using it. It holds one entry
 * for each language that was shown.
 */
const formats = new Map<string, Intl.DateTimeFormat>()

function timeOf({ createdAt }: RecentCall, language: string): string {
  let format = formats.get(language)
  if (!format) {
    // No time zone is given, so times appear in that of the computer.
    format = new Intl.DateTimeFormat(language, {
      month: 'short',
      day: 'numeric',
      hour: '2-digit',
      minute: '2-digit',
    })
    formats.set(language, format)
  }
  // `createdAt` has to be a readable date: `format` throws a RangeError on an invalid one.
  return format.format(new Date(createdAt))
}
