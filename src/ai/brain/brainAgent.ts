import type { Translate } from '../../i18n/index.ts'
import type { MessageAgent } from '../../messaging/index.ts'

/** The Brain as people meet it in a chat. */
export const brainAgent = (t: Translate): MessageAgent => ({
  id: 'ruvo-brain',
  name: 'Talvek Brain',
  role: t('aiRoom.orchestrator'),
  emoji: '🧠',
})
