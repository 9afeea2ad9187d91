/*
 * Puts the four proposal cards of a room one under another, each fed by its own member of
 * `proposals`. A card with nothing to show renders null, so several, one or none may be visible at
 * once.
 */
import { BrowserFormCard } from './BrowserFormCard.tsx'
import type { Proposals } from './index.ts'
import { RepositoryChangeCard } from './RepositoryChangeCard.tsx'
import { ServerCommandCard } from './ServerCommandCard.tsx'
import { SocialPublicationCard } from './SocialPublicationCard.tsx'

type Props = {
  proposals: Proposals
  /** Somebody is at work in the room: one thing after another. */
  busy: boolean
}

export const ProposalCards = ({ proposals, busy }: Props) => (
  <>
    <BrowserFormCard form={proposals.form} busy={busy} />
    <ServerCommandCard command={proposals.command} busy={busy} />
    <RepositoryChangeCard change={proposals.change} busy={busy} />
    <SocialPublicationCard publication={proposals.publication} busy={busy} />
  </>
)
