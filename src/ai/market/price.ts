/*
 * Turns a listing's price into text, such as "4.50 USD/month" for a subscription.
 */
import type { Translate } from '../../i18n/index.ts'
import type { AgentListing } from '../data/index.ts'

/** Nothing where a paid one names no amount. */
export function priceText(
  t: Translate,
  { priceType, priceAmount, currency }: AgentListing,
): string | undefined {
  if (priceType === 'free') return t('aiPlatform.marketplace.free')
  // Only a missing amount counts as none: a paid listing with 0 gives "0.00" and its currency.
  if (priceAmount === undefined) return undefined
  const price = `${priceAmount.toFixed(2)} ${currency ?? 'EUR'}`
  return priceType === 'subscription' ? `${price}/${t('aiPlatform.marketplace.month')}` : price
}
