/*
 * Gathers the English texts of the AI platform into one object. Short labels shared between
 * screens stand here directly, while each larger section comes from its own module. The German
 * aiPlatform spreads this object and then replaces what is translated.
 */
import type { AiTexts } from '../../../measure.ts'
import { states } from './states.ts'
import { preview } from './preview.ts'
import { chatFilters } from './chatFilters.ts'
import { categories } from './categories.ts'
import { profile } from './profile.ts'
import { create } from './create.ts'
import { autonomy } from './autonomy.ts'
import { room } from './room.ts'
import { automation } from './automation.ts'
import { chat } from './chat.ts'
import { projects } from './projects.ts'
import { connections } from './connections.ts'
import { browser } from './browser.ts'
import { agents } from './agents.ts'
import { agent } from './agent.ts'
import { agentCatalog } from './agentCatalog.ts'
import { agentCreate } from './agentCreate.ts'
import { permissions } from './permissions.ts'
import { activity } from './activity.ts'
import { models } from './models.ts'
import { modelCatalog } from './modelCatalog.ts'
import { modelCapabilities } from './modelCapabilities.ts'
import { marketplace } from './marketplace.ts'
import { install } from './install.ts'
import { creator } from './creator.ts'
import { developer } from './developer.ts'

/**
 * The shorthand entries make each import's name its key, so renaming an import changes the path of
 * its texts. A new section needs both an import and an entry. German's spread copies one level:
 * replacing chat means spreading english.chat inside it, or its other texts would be lost.
 */
export const aiPlatform: AiTexts['aiPlatform'] = {
  continue: 'Continue',
  retry: 'Try again',
  open: 'Open',
  save: 'Save',
  saved: 'Saved',
  cancel: 'Cancel',
  official: 'Official Talvek agent',
  recommended: 'Recommended',
  states,
  preview,
  chatFilters,
  categories,
  profile,
  create,
  autonomy,
  room,
  automation,
  chat,
  projects,
  connections,
  browser,
  agents,
  agent,
  agentCatalog,
  agentCreate,
  permissions,
  activity,
  models,
  modelCatalog,
  modelCapabilities,
  marketplace,
  install,
  creator,
  developer,
}
