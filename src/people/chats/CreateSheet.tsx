import { codeSlashOutline, megaphoneOutline, peopleOutline, sparklesOutline } from 'ionicons/icons'
import { useCloud } from '../../cloud/index.ts'
import { useTranslation } from '../../i18n/index.ts'
import { AI_PLATFORM_ENABLED, useRouter } from '../../page/navigation/index.ts'
import { SecureActionSheet, type SheetAction } from '../../ui/sheets/index.ts'

type Props = { visible: boolean; cloud: boolean; onClose: () => void }

export function CreateSheet({ visible, cloud, onClose }: Props) {
  const { t } = useTranslation()
  const router = useRouter()
  const { enabled } = useCloud()

  const opening = (route: string) => () => {
    onClose()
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
    <SecureActionSheet
      desktopCentered
      visible={visible}
      title={t('aiRoom.menuTitle')}
      subtitle={t('aiRoom.menuSubtitle')}
      onClose={onClose}
      actions={[...(cloud && enabled ? bots : []), group, ...(AI_PLATFORM_ENABLED ? [aiRoom] : [])]}
    />
  )
}
