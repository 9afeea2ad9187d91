/*
 * Draws the head of a listing: face, name, author, figures and description. Name and description
 * go through the localizing helpers with the listing's own texts passed along.
 */
import { shieldCheckmark } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { Icon } from '../../../ui/index.ts'
import type { AgentListing } from '../../data/index.ts'
import { AgentFace, localizedAgentDescription, localizedAgentName } from '../../kit/index.ts'
import css from './ListingTitle.module.css'

export function ListingTitle({ listing }: { listing: AgentListing }) {
  const { t, language } = useTranslation()
  const { agentTemplateId: id, avatar, title, subtitle, official, creatorId, authorName } = listing
  const { rating, reviewsCount, installsCount } = listing
  // An official listing is never treated as one's own, whatever its creatorId.
  const isOwn = !official && creatorId === 'self'
  // A count of zero yields false and is filtered out, so a new agent shows no empty rating. In
  // English, a rating of 4.666 with 1234 reviews gives "★ 4.7 (1,234)". The installs count is
  // passed twice: formatted for reading and as a number for the translation.
  const facts = [
    reviewsCount > 0 && `★ ${rating.toFixed(1)} (${reviewsCount.toLocaleString(language)})`,
    installsCount > 0 &&
      `${installsCount.toLocaleString(language)} ${t('aiPlatform.marketplace.installs', { count: installsCount })}`,
  ].filter(Boolean)

  return (
    <div className={css.title}>
      <AgentFace id={id} avatar={avatar} size={84} />
      <h2>
        {localizedAgentName(t, id, title)}
        {official && <Icon icon={shieldCheckmark} size={18} />}
      </h2>
      <p className={isOwn ? css.own : css.author}>
        {official
          ? t('aiPlatform.official')
          : isOwn
            ? t('aiPlatform.agent.yours')
            : t('aiPlatform.marketplace.byAuthor', { author: authorName })}
      </p>
      {facts.length > 0 && <p className={css.author}>{facts.join(' · ')}</p>}
      <p className={css.description}>{localizedAgentDescription(t, id, subtitle)}</p>
    </div>
  )
}
