import {
  codeSlashOutline,
  createOutline,
  megaphoneOutline,
  peopleOutline,
  sparklesOutline,
} from 'ionicons/icons'
import { useState } from 'react'
import { useCloud } from '../../cloud/index.ts'
import { useTranslation } from '../../i18n/index.ts'
import { AI_PLATFORM_ENABLED, useRouter } from '../../page/navigation/index.ts'
import { IconButton } from '../../ui/index.ts'
import type { SheetAction } from '../../ui/sheets/index.ts'
import { later } from '../../ui/later.tsx'

const SecureActionSheet = later(
  async () => (await import('../../ui/sheets/SecureActionSheet.tsx')).SecureActionSheet,
)

type Props = {
  /** Bots and channels too, where they are there. */
  cloud?: boolean
}

/** Opens the choice of what can be begun. */
export function CreateButton({ cloud = false }: Props) {
  const { t } = useTranslation()
  const router = useRouter()
  const { enabled } = useCloud()
  const [isOpen, setIsOpen] = useState(false)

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
  const group: SheetAction = {
    id: 'group',
    title: t('aiRoom.createGroup'),
    detail: t('aiRoom.createGroupHint'),
    icon: peopleOutline,
    onPress: opening('/new-group'),
  }
  const aiRoom: SheetAction = {
    id: 'ai-room',
    title: t('aiRoom.createAiRoom'),
    detail: t('aiRoom.createAiRoomHint'),
    icon: sparklesOutline,
    onPress: opening('/new-ai-room'),
  }
  return (
    <>
      <IconButton icon={createOutline} label={t('aiRoom.menuTitle')} onPress={() => setIsOpen(true)} />
      <SecureActionSheet
        desktopCentered
        visible={isOpen}
        title={t('aiRoom.menuTitle')}
        subtitle={t('aiRoom.menuSubtitle')}
        onClose={() => setIsOpen(false)}
        actions={[...(cloud && enabled ? bots : []), group, ...(AI_PLATFORM_ENABLED ? [aiRoom] : [])]}
      />
    </>
  )
}
