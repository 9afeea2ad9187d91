/*
 * Draws a market listing as a card that can be pressed, with its name, description and price. The
 * price is made once and has two possible places: beside the name as long as there are no reviews
 * or installs, otherwise at the end of the line with those facts. `priceOf` receives the word for
 * free already translated, as it has no access to the hook.
 */
import { shieldCheckmark } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { HapticPressable, Icon } from '../../../ui/index.ts'
import type { AgentListing } from '../../data/records/index.ts'
import { localizedAgentDescription, localizedAgentName } from '../labels.ts'
import { AgentFace } from './AgentFace.tsx'
import css from './ListingCard.module.css'

type Props = { listing: AgentListing; onPress: () => void }

export function ListingCard({ listing, onPress }: Props) {
  const { t, language } = useTranslation()
  // The template's id is used because `AgentFace` looks built-in agents up by it; a listing's id
  // such as `user-x` would not match. The official mark comes before the creator, so an official
  // listing never shows as one's own.
  const { agentTemplateId: id, title, subtitle, avatar, official, creatorId } = listing
  const { rating, reviewsCount, installsCount } = listing
  const price = <em>{priceOf(listing, t('aiPlatform.marketplace.free'))}</em>
  // With 0 reviews and 12 installs the facts line shows the installs and the price but no star.
  // Comparing with 0 also matters for drawing: React would print a bare 0.
  const hasFacts = reviewsCount > 0 || installsCount > 0

  return (
    <HapticPressable className={css.card} onPress={onPress}>
      <AgentFace id={id} avatar={avatar} size={54} />
      <span className={css.words}>
        <span className={css.line}>
          <b className={css.name}>{localizedAgentName(t, id, title)}</b>
          {official ? (
            <Icon icon={shieldCheckmark} size={14} label={t('aiPlatform.official')} />
          ) : (
            creatorId === 'self' && <i>{t('aiPlatform.agent.yours')}</i>
          )}
          {!hasFacts && price}
        </span>
        <small>{localizedAgentDescription(t, id, subtitle)}</small>
        {hasFacts && (
          <span className={css.facts}>
            {reviewsCount > 0 && <span>★ {rating.toFixed(1)}</span>}
            {installsCount > 0 && (
              <span>
                {installsCount.toLocaleString(language)}{' '}
                {t('aiPlatform.marketplace.installs', { count: installsCount })}
              </span>
            )}
            {price}
          </span>
        )}
      </span>
    </HapticPressable>
  )
}

/** A paid one without an amount shows none: its own page says more. */
function priceOf({ priceType, priceAmount, currency }: AgentListing, free: string) {
  // Checked before the amount, so a free listing shows the word even if it carries a number. A
  // paid one with 4.9 shows '4.90 EUR' when no currency is named.
  if (priceType === 'free') return free
  return priceAmount === undefined ? '' : `${priceAmount.toFixed(2)} ${currency ?? 'EUR'}`
}
