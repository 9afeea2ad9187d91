/*
 * Builds the menu of things to create and sends a choice to its route. The entries are put
 * together at each render from three conditions: whether bots and channels are both asked for and
 * enabled, whether the window is wide, and whether the AI platform is on. Visibility belongs to
 * the caller, so a choice closes the sheet through onClose and then navigates.
 */
import {
  codeSlashOutline,
  folderOpenOutline,
  megaphoneOutline,
  peopleOutline,
  sparkles,
  sparklesOutline,
  storefrontOutline,
} from 'ionicons/icons'
import { useCloud } from '../../cloud/index.ts'
import { useTranslation } from '../../i18n/index.ts'
import { AI_PLATFORM_ENABLED, useRouter } from '../../page/navigation/index.ts'
import { useWideWindow } from '../../ui/index.ts'
import { SecureActionSheet, type SheetAction } from '../../ui/sheets/index.ts'

type Props = { visible: boolean; cloud: boolean; onClose: () => void }

export function CreateSheet({ visible, cloud, onClose }: Props) {
  const { t } = useTranslation()
  const router = useRouter()
  const { enabled } = useCloud()
  const wide = useWideWindow()

  // Calling it with a route during render just makes the press handler. On a press onClose comes
  // before push, so the sheet is told to close before the route changes.
  const opening = (route: string) => () => {
    onClose()
    router.push(route)
  }
  // Built at every render, even when the condition in actions leaves it out.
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
  // What both window widths share; hint, icon and route differ, /new-ai-room for a wide one and
  // /ai-rooms/create for a narrow one.
  const aiRoom = { id: 'ai-room', title: t('aiRoom.createAiRoom') }
  // A narrow window has no other way to projects and agents.
  const ai: SheetAction[] = wide
    ? [
        {
          ...aiRoom,
          detail: t('aiRoom.createAiRoomHint'),
          icon: sparklesOutline,
          onPress: opening('/new-ai-room'),
        },
      ]
    : [
        {
          ...aiRoom,
          detail: t('aiPlatform.create.sheetAiHint'),
          icon: sparkles,
          featured: true,
          onPress: opening('/ai-rooms/create'),
        },
        {
          id: 'project',
          title: t('aiPlatform.projects.create'),
          detail: t('aiPlatform.create.sheetProjectHint'),
          icon: folderOpenOutline,
          onPress: opening('/projects/create'),
        },
        {
          id: 'marketplace',
          title: t('aiPlatform.marketplace.title'),
          detail: t('aiPlatform.create.sheetMarketplaceHint'),
          icon: storefrontOutline,
          onPress: opening('/marketplace'),
        },
      ]
  // With everything on, a wide window lists four entries (2 + 1 + 1) and a narrow one six (2 + 1 +
  // 3). The group depends on no condition, so the menu is never empty.
  return (
    <SecureActionSheet
      desktopCentered
      visible={visible}
      title={t('aiRoom.menuTitle')}
      subtitle={t('aiRoom.menuSubtitle')}
      onClose={onClose}
      actions={[...(cloud && enabled ? bots : []), group, ...(AI_PLATFORM_ENABLED ? ai : [])]}
    />
  )
}
