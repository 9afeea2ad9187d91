/*
 * Reads a listing together with everything that depends on where somebody came from, and shows it
 * through Listing. The reading is repeated when the listing or the place changes, when the room's
 * settings change, and when Listing reports a change of its own. A finished reading without a
 * listing leads back to the marketplace, keeping the room or project.
 */
import { alertCircleOutline } from 'ionicons/icons'
import { useEffect, useEffectEvent } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { useRouter, useScreenParams } from '../../../page/navigation/index.ts'
import { useAi } from '../../AiProvider.tsx'
import { PlatformHeader, PlatformScreen, PlatformState, StillReading, useReading } from '../../kit/index.ts'
import { Listing } from './Listing.tsx'

export function MarketplaceListingScreen() {
  const { t } = useTranslation()
  const { listingId = '', roomId, projectId } = useScreenParams()
  const router = useRouter()
  const { platform } = useAi()
  const reading = useReading(async () => {
    // A room goes before a project when both are given, here and in the kind of target requested
    // below.
    const place = roomId ?? projectId
    // All five run side by side. Only a failure to read the generator is absorbed and becomes
    // undefined; any other one fails the whole reading. Without a place nothing counts as
    // installed.
    const [listing, catalog, manageable, installed, generatorId] = await Promise.all([
      platform.getListing(listingId),
      platform.getModelCatalog(),
      platform.listManageableProjectIds(),
      place ? platform.listInstalledListingsForTarget(roomId ? 'room' : 'project', place) : [],
      // a room may have one that this version doesn't know
      roomId && platform.getRoomVideoGeneratorId(roomId).catch(() => undefined),
    ])
    // the same agent has another number where it is installed than in the market
    const isInstalled = installed.some(({ agentTemplateId }) => agentTemplateId === listing?.agentTemplateId)
    // The key after this holds all three ids by position: listing a from room b gives "a,b,", from
    // project b "a,,b", so the two are read separately.
    return { listing, catalog, manageable, isInstalled, generatorId }
  }, [listingId, roomId, projectId].join())

  // An effect event calls the latest reading.again without being a dependency, so the subscription
  // isn't renewed on each render.
  const readAgain = useEffectEvent(reading.again)
  // What subscribeToRoomSettings returns serves as the cleanup, which ends the old subscription
  // when the room changes or the screen goes.
  useEffect(
    () => (roomId ? platform.subscribeToRoomSettings(roomId, () => readAgain()) : undefined),
    [platform, roomId],
  )

  const { value } = reading
  return (
    <PlatformScreen>
      <PlatformHeader title={t('aiPlatform.marketplace.card')} />
      {value?.listing ? (
        <Listing
          {...value}
          listing={value.listing}
          roomId={roomId}
          projectId={projectId}
          onChange={reading.again}
        />
      ) : value ? (
        <PlatformState
          icon={alertCircleOutline}
          title={t('aiPlatform.states.unavailable')}
          description={t('aiPlatform.states.unavailableHint')}
          actionLabel={t('aiPlatform.marketplace.title')}
          onAction={() => router.replace('/marketplace', { roomId, projectId })}
        />
      ) : (
        <StillReading reading={reading} />
      )}
    </PlatformScreen>
  )
}
