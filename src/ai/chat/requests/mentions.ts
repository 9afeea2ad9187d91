import type { Translate } from '../../../i18n/index.ts'
import type { GroupMember } from '../../../messaging/index.ts'
import type { AgentListing } from '../../data/records/index.ts'
import { agentDisplayAvatar } from '../../kit/agentAvatar.ts'
import { localizedAgentName } from '../../kit/labels.ts'

type Named = Pick<AgentListing, 'title' | 'agentTemplateId'>

/** By what an agent is called in a text: "Редактор" has no such letters and goes by its id. */
export function agentMentionHandle({ title, agentTemplateId }: Named): string {
  const plain = title
    .normalize('NFKD')
    .replaceAll(/\p{M}/gu, '')
    .toLowerCase()
    .replaceAll(/[^a-z0-9]+/g, '_')
    .replaceAll(/^_+|_+$/g, '')
    .slice(0, 32)
  return plain || agentTemplateId.replaceAll(/[^\w]+/g, '_').slice(0, 32)
}

/** The agents of a room as the composer offers them behind an "@". */
export const addressedAgents = (listings: readonly AgentListing[], t: Translate) =>
  listings
    .toSorted((a, b) => a.title.localeCompare(b.title))
    .map((listing) => ({
      id: listing.id,
      handle: agentMentionHandle(listing),
      displayName: localizedAgentName(t, listing.agentTemplateId, listing.title),
      emoji: agentDisplayAvatar(listing.agentTemplateId, listing.avatar),
      about: t('aiPlatform.marketplace.card'),
    }))

const mentionsIn = (text: string, least: number, most: number) =>
  [...text.matchAll(/(?<!\w)@(\w+)/g)].flatMap(([, name]) =>
    name.length >= least && name.length <= most ? name.toLowerCase() : [],
  )

/** Such a message is for a person, not for the agents. */
export function mentionsOtherMember(
  text: string,
  members: readonly Pick<GroupMember, 'id' | 'handle'>[],
  userId: string,
): boolean {
  const named = mentionsIn(text, 3, 24)
  return members.some(({ id, handle }) => id !== userId && named.includes(handle.toLowerCase()))
}

export function mentionedAgentTemplate(text: string, listings: readonly Named[]): string | undefined {
  const named = mentionsIn(text, 2, 64)
  return listings.find((listing) => named.includes(agentMentionHandle(listing).toLowerCase()))
    ?.agentTemplateId
}
