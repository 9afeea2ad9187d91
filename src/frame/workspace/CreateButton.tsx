/*
 * A button that opens a sheet of things to create, each leading to its own screen. The list of
 * actions is put together anew on each render from the `cloud` prop, the cloud's own state and the
 * AI platform switch, and it also decides whether the button appears at all.
 */
import { codeSlashOutline, createOutline, megaphoneOutline, sparklesOutline } from 'ionicons/icons'
import { useState } from 'react'
import { useCloud } from '../../cloud/index.ts'
import { useTranslation } from '../../i18n/index.ts'
import { AI_PLATFORM_ENABLED, useRouter } from '../navigation/index.ts'
import { IconButton, SecureActionSheet, type SheetAction } from '../ui/index.ts'

type Props = {
  /** Bots and channels too, where they are there. */
  cloud?: boolean
}

/** Opens the choice of what can be begun; it isn't there while there is nothing to choose. */
export function CreateButton({ cloud = false }: Props) {
  const { t } = useTranslation()
  const router = useRouter()
  const { enabled } = useCloud()
  const [isOpen, setIsOpen] = useState(false)

  // Returns the handler for one action. The sheet is closed before the push because this screen
  // may stay mounted beneath the new one, and would otherwise show the sheet again on the way
  // back.
  const opening = (route: string) => () => {
    setIsOpen(false)
    router.push(route)
  }
  const bots: SheetAction[] = [
    {
      id: 'bot',
      title: 'Создать бота',
      detail: 'Мастер ботов Talvek',
      icon: codeSlashOutline,
      onPress: opening('/bots'),
    },
    {
      id: 'channel',
      title: 'Создать канал',
      detail: 'Публикации для подписчиков',
      icon: megaphoneOutline,
      onPress: opening('/channels/new'),
    },
  ]
  const aiRoom: SheetAction = {
    id: 'ai-room',
    title: t('aiRoom.createAiRoom', { defaultValue: 'Комната с AI-агентами' }),
    detail: t('aiRoom.createAiRoomHint', {
      defaultValue: 'Команда специалистов сама подберётся под задачу',
    }),
    icon: sparklesOutline,
    onPress: opening('/new-ai-room'),
  }
  // Bots and channels need both the caller's wish and an enabled cloud. With those and the AI
  // platform on there are three actions, the AI room last; with `cloud` left out there is at most
  // one.
  const actions = [...(cloud && enabled ? bots : []), ...(AI_PLATFORM_ENABLED ? [aiRoom] : [])]

  if (!actions.length) return null
  return (
    <>
      <IconButton icon={createOutline} label={t('aiRoom.menuTitle')} onPress={() => setIsOpen(true)} />
      <SecureActionSheet
        desktopCentered
        visible={isOpen}
        title={t('aiRoom.menuTitle')}
        subtitle={t('aiRoom.menuSubtitle')}
        onClose={() => setIsOpen(false)}
        actions={actions}
      />
    </>
  )
}
