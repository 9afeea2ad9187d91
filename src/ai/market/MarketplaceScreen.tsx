/*
 * Lets people look through the marketplace's listings by tab, category and search. These three
 * make up one `wish`, which `select` applies to the listings at each drawing, so a change of
 * filter needs no new request. Below the filters stands a waiting or failed state, the cards
 * found, or a word that there are none. A pressed card takes `roomId` and `projectId` along to the
 * listing's page.
 */
import { storefrontOutline } from 'ionicons/icons'
import { useState } from 'react'
import { useTranslation } from '../../i18n/index.ts'
import { useRouter, useScreenParams } from '../../page/navigation/index.ts'
import { SearchField } from '../../ui/index.ts'
import { useAi } from '../AiProvider.tsx'
import {
  ListingCard,
  PlatformContent,
  PlatformHeader,
  PlatformScreen,
  PlatformState,
  SectionTitle,
  SegmentedControl,
  Stack,
  StillReading,
  useReading,
} from '../kit/index.ts'
import { CategoryChips } from './CategoryChips.tsx'
import css from './MarketplaceScreen.module.css'
import { select, tabs, type Wish } from './selection.ts'

export function MarketplaceScreen() {
  const { t, language } = useTranslation()
  const router = useRouter()
  const { tab, roomId, projectId } = useScreenParams()
  const { platform } = useAi()
  const reading = useReading(platform.listListings)
  // The address only decides the first tab: a later change of `tab` there moves nothing. One that
  // isn't in `tabs`, or none at all, opens 'ruvo'.
  const [wish, setWish] = useState<Wish>(() => ({
    tab: tabs.find((known) => known === tab) ?? 'ruvo',
    category: 'all',
    search: '',
  }))
  // Builds on the latest wish, so changes that come close together don't undo one another: `{
  // search: 'seo' }` keeps tab and category.
  const change = (part: Partial<Wish>) => setWish((before) => ({ ...before, ...part }))
  // Undefined only while there is no value. An empty list counts as found, which keeps "still
  // reading" apart from "nothing fits" below.
  const found = reading.value && select(reading.value, wish, { t, language })

  return (
    <PlatformScreen>
      <PlatformHeader
        title={t('aiPlatform.marketplace.title')}
        subtitle={t('aiPlatform.marketplace.subtitle')}
      />
      <SegmentedControl
        options={tabs.map((id) => ({ id, label: t(`aiPlatform.marketplace.${id}`) }))}
        value={wish.tab}
        onChange={(chosen) => change({ tab: chosen })}
      />
      <div className={css.search}>
        <SearchField
          label={t('aiPlatform.marketplace.search')}
          value={wish.search}
          onChangeText={(search) => change({ search })}
        />
      </div>
      <CategoryChips value={wish.category} onChange={(category) => change({ category })} />
      <PlatformContent>
        <SectionTitle>
          {t(`aiPlatform.marketplace.${wish.tab === 'mine' ? 'yourAgents' : 'popular'}`)}
        </SectionTitle>
        {!found ? (
          <StillReading reading={reading} />
        ) : found.length ? (
          <Stack>
            {found.map((listing) => (
              <ListingCard
                key={listing.id}
                listing={listing}
                onPress={() =>
                  router.push('/marketplace/[listingId]', { listingId: listing.id, roomId, projectId })
                }
              />
            ))}
          </Stack>
        ) : (
          <PlatformState
            icon={storefrontOutline}
            title={t('aiPlatform.marketplace.empty')}
            description={t('aiPlatform.marketplace.emptyHint')}
            {...(wish.tab === 'mine' && {
              actionLabel: t('aiPlatform.agents.create'),
              // Comes together with its label or not at all: on other tabs the spread adds
              // nothing, and PlatformState draws no button.
              onAction: () => router.push('/agents/create'),
            })}
          />
        )}
      </PlatformContent>
    </PlatformScreen>
  )
}
