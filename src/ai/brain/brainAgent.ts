import { BRAIN } from '../../../supabase/functions/_brain/rules/brain.ts'
import type { Translate } from '../../i18n/index.ts'
import type { MessageAgent } from '../../messaging/index.ts'

/** The Brain as people meet it in a chat. */
export const brainAgent = (t: Translate): MessageAgent => ({
  ...BRAIN,
  role: t('aiRoom.orchestrator'),
})
