// What the catalogue's things are called: in the words of the language where it has them, else in the record's own.
import { i18n, type TextKey, type Translate } from '../../i18n/index.ts'
import { englishAgent } from './englishAgents.ts'

/** Ids come from the service: a key may well be missing. */
const say = (t: Translate, key: string, fallback: string) => t(key as TextKey, { defaultValue: fallback })

/** The service's own agents come with Russian words. */
const inEnglish = (id: string) => (i18n.language === 'ru' ? undefined : englishAgent(id))

export const localizedAgentName = (t: Translate, id: string, fallback: string) =>
  say(t, `aiPlatform.agentCatalog.${id}.name`, inEnglish(id)?.name ?? fallback)

export const localizedAgentDescription = (t: Translate, id: string, fallback: string) =>
  say(t, `aiPlatform.agentCatalog.${id}.description`, inEnglish(id)?.description ?? fallback)

export const localizedAgentRole = (t: Translate, id: string, fallback: string) =>
  id === 'ruvo-brain'
    ? t('aiRoom.orchestrator')
    : say(t, `aiPlatform.agentCatalog.${id}.role`, inEnglish(id)?.description ?? fallback)

export const localizedModelDescription = (t: Translate, id: string, fallback: string) =>
  say(t, `aiPlatform.modelCatalog.${id}.description`, fallback)

export const localizedConnectionName = (t: Translate, type: string, fallback: string) =>
  say(t, `aiPlatform.connections.catalog.${type}.name`, fallback)

export const localizedConnectionPurpose = (t: Translate, type: string, fallback: string) =>
  say(t, `aiPlatform.connections.catalog.${type}.purpose`, fallback)

export const localizedCategory = (t: Translate, category: string) =>
  say(t, `aiPlatform.categories.${category}`, category)

/** Abilities have no words of their own yet. */
export const capabilityLabel = (capability: string) => capability.replaceAll('_', ' ')
