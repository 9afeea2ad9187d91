/*
 * Builds the extra menu actions of an AI room: its info, and a switch for the task history.
 */
import { sparklesOutline, timeOutline } from 'ionicons/icons'
import type { OpenAiRoom } from '../../ai/chat/room/index.ts'
import { i18n } from '../../i18n/index.ts'
import type { SheetAction } from '../../ui/sheets/index.ts'

/** What the menu of an AI room offers besides. */
export function aiRoomEntries(room: OpenAiRoom, openInfo: () => void): SheetAction[] {
  const { t } = i18n
  // A snapshot taken at the call; the title does not follow later changes by itself.
  const isHistoryOpen = room.history.getState().isOpen
  const info = {
    id: 'ai-room-info',
    title: t('aiPlatform.room.info'),
    detail: t('aiPlatform.room.peopleAndAgents'),
    icon: sparklesOutline,
    onPress: openInfo,
  }
  const history = {
    id: 'brain-task-history',
    title: t(isHistoryOpen ? 'brainTask.hideHistory' : 'brainTask.history'),
    icon: timeOutline,
    onPress: room.toggleHistory,
  }
  // An open history keeps its entry even without tasks, or it could not be hidden from here.
  return isHistoryOpen || room.hasTasks() ? [info, history] : [info]
}
