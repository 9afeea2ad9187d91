/*
 * Offers to turn the sound of a chat on or to mute it for an hour, eight hours, a day or for ever.
 * Each choice is reduced to one number of milliseconds for `onMute`, and the caller turns that
 * into what is stored.
 */
import {
  moonOutline,
  notificationsOutline,
  timeOutline,
  todayOutline,
  volumeMuteOutline,
} from 'ionicons/icons'

import { useTranslation } from '../../i18n/index.ts'
import { SecureActionSheet } from '../../ui/sheets/index.ts'
import type { muteOf } from './entries.ts'

const HOUR_MS = 3_600_000

type Props = {
  mute: ReturnType<typeof muteOf>
  visible: boolean
  onClose: () => void
  /**
   * Zero means sound on, `Infinity` means muted for ever, anything between is a span from now.
   */
  onMute: (forMs: number) => void
}

export function SoundSheet({ mute, visible, onClose, onMute }: Props) {
  const { t } = useTranslation()
  // Only the endless muting can be featured: of a timed one just the end is known, not which span
  // was chosen. While one runs, no action is featured.
  const mutings = [
    { id: 'mute-hour', title: t('chat.notificationSoundMuteHour'), icon: timeOutline, ms: HOUR_MS },
    {
      id: 'mute-eight-hours',
      title: t('chat.notificationSoundMuteEightHours'),
      icon: moonOutline,
      ms: 8 * HOUR_MS,
    },
    { id: 'mute-day', title: t('chat.notificationSoundMuteDay'), icon: todayOutline, ms: 24 * HOUR_MS },
    {
      id: 'mute-forever',
      title: t('chat.notificationSoundMuteForever'),
      icon: volumeMuteOutline,
      ms: Infinity,
      featured: mute.isForever,
    },
  ]
  return (
    <SecureActionSheet
      visible={visible}
      title={t('chat.notificationSound')}
      subtitle={t('chat.notificationSoundHint')}
      onClose={onClose}
      actions={[
        {
          id: 'sound-on',
          title: t('chat.notificationSoundEnable'),
          detail: t('chat.notificationSoundEnableHint'),
          icon: notificationsOutline,
          featured: !mute.isOn,
          onPress: () => onMute(0),
        },
        ...mutings.map(({ ms, ...action }) => ({
          ...action,
          detail: t('chat.notificationSoundMuteHint'),
          onPress: () => onMute(ms),
        })),
      ]}
    />
  )
}
