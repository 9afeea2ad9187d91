/*
 * Shows an agent's listing: what it does, its models, connections and price, and the actions open
 * to this person. The rights from useManagesAgents and isInstalled together decide between
 * installing, changing the model and only reading. The kind from featuresOf picks the feature
 * texts and the section for a room's video generator, while modelsOf supplies the models and tells
 * whether they are ready. Changes leave through the router or through onChange, which asks the
 * owner of the data to read it again.
 */
import {
  add,
  checkmarkCircle,
  linkOutline,
  shieldCheckmarkOutline,
  sparkles,
  swapHorizontalOutline,
} from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import { Icon } from '../../../ui/index.ts'
import type { AgentListing, ModelCatalog } from '../../data/index.ts'
import {
  AppChip,
  Chips,
  localizedConnectionName,
  ModelBrandChip,
  NoteCard,
  PlatformContent,
  PlatformFooter,
  PrimaryButton,
  SectionTitle,
  SurfaceCard,
} from '../../kit/index.ts'
import { priceText } from '../price.ts'
import { useManagesAgents } from '../useManagesAgents.ts'
import { featuresOf } from './features.ts'
import css from './Listing.module.css'
import { ListingTitle } from './ListingTitle.tsx'
import { modelsOf } from './models.ts'
import { RoomVideoGenerator } from './RoomVideoGenerator.tsx'

type Props = {
  listing: AgentListing
  catalog: ModelCatalog
  /** Projects in which this person may install agents. */
  manageable: readonly string[]
  /** In the room or project from which somebody came. */
  isInstalled: boolean
  /**
   * Undefined without a room, and also where the room's generator could not be read.
   */
  generatorId: string | undefined
  roomId: string | undefined
  projectId: string | undefined
  /**
   * Called once a new generator is saved; generatorId changes only when the parent passes fresh
   * data.
   */
  onChange: () => void
}

export function Listing(props: Props) {
  const { listing, catalog, manageable, isInstalled, generatorId, roomId, projectId, onChange } = props
  const { t } = useTranslation()
  const router = useRouter()
  // In a room only the rights there count, in a project only those there; without either, one
  // manageable place anywhere is enough.
  const canManage = useManagesAgents({ roomId, projectId, manageable })
  const { id: listingId, agentTemplateId: agentId, requiredConnectionTypes: services } = listing
  // Becomes part of the translation keys below, so each kind needs its texts from first to fourth.
  const features = featuresOf(listing)
  // The list holds either ready models alone or, when none is ready, all supported ones. areReady
  // tells which, and so picks the heading and the note.
  const { areReady, models } = modelsOf(listing, catalog)
  const price = priceText(t, listing)
  // Undefined where installing isn't possible, which removes the footer button and makes the
  // connection chips inert with one value. The origin goes along so that the installation can fix
  // it as the target.
  const install =
    canManage && !isInstalled
      ? () => router.push('/marketplace/[listingId]/install', { listingId, roomId, projectId })
      : undefined
  // Whoever has no room yet would stand before an agent without a way to it.
  const isWithoutPlace = !canManage && !roomId && !projectId

  // In a room this one agent has its model set on the room's own screen. All others, and the same
  // agent outside a room, go to the screen for the agent.
  function changeModel() {
    if (roomId && agentId === 'ruvo-brain') router.push('/rooms/[roomId]/brain/model', { roomId })
    else router.push('/agents/[agentId]/model', { agentId })
  }

  // The two footers exclude each other: install needs canManage and isWithoutPlace needs its
  // absence. Somebody who came from a place without rights there gets neither. The generator
  // section is shown to everybody in a room where a video agent is installed, but canChange leaves
  // the choice to those who manage agents. The price card is left out when priceText finds no
  // amount.
  return (
    <>
      <PlatformContent>
        <ListingTitle listing={listing} />
        <SectionTitle>{t('aiPlatform.marketplace.does')}</SectionTitle>
        <SurfaceCard>
          <ul className={css.features}>
            {(['first', 'second', 'third', 'fourth'] as const).map((nth) => (
              <li key={nth}>
                <Icon icon={checkmarkCircle} size={18} />
                {t(`aiPlatform.marketplace.features.${features}.${nth}`)}
              </li>
            ))}
          </ul>
        </SurfaceCard>
        {areReady && (
          <div className={css.auto}>
            <NoteCard accent icon={sparkles} title={t('aiPlatform.models.autoActiveTitle')}>
              {t('aiPlatform.models.autoActiveHint')}
            </NoteCard>
          </div>
        )}
        {models.length > 0 && (
          <>
            <SectionTitle>
              {t(areReady ? 'aiPlatform.models.autoCatalogTitle' : 'aiPlatform.marketplace.models')}
            </SectionTitle>
            <div className={css.models}>
              {models.map(({ id, providerId, name }) => (
                <ModelBrandChip key={id} providerId={providerId} modelName={name} />
              ))}
            </div>
          </>
        )}
        {canManage && isInstalled && (
          <div className={css.change}>
            <p className={css.hint}>{t('aiPlatform.models.specificHint')}</p>
            <PrimaryButton
              secondary
              icon={swapHorizontalOutline}
              label={t('aiPlatform.models.change')}
              onPress={changeModel}
            />
          </div>
        )}
        {roomId && isInstalled && features === 'video' && (
          <RoomVideoGenerator
            roomId={roomId}
            current={generatorId}
            canChange={canManage}
            onChanged={onChange}
          />
        )}
        {services.length > 0 && (
          <>
            <SectionTitle>{t('aiPlatform.marketplace.connections')}</SectionTitle>
            <Chips>
              {services.map((type) => (
                <AppChip
                  key={type}
                  icon={linkOutline}
                  label={localizedConnectionName(t, type, type.replaceAll('-', ' '))}
                  onPress={install}
                />
              ))}
            </Chips>
          </>
        )}
        {price && (
          <div className={css.price}>
            <SurfaceCard accent>
              <dl>
                <Icon icon={shieldCheckmarkOutline} size={22} />
                <div>
                  <dt>{t('aiPlatform.marketplace.access')}</dt>
                  <dd>{price}</dd>
                </div>
              </dl>
            </SurfaceCard>
          </div>
        )}
      </PlatformContent>
      {install && (
        <PlatformFooter>
          <PrimaryButton icon={add} label={t('aiPlatform.marketplace.install')} onPress={install} />
        </PlatformFooter>
      )}
      {isWithoutPlace && (
        <PlatformFooter>
          <PrimaryButton
            icon={add}
            label={t('aiPlatform.create.title')}
            onPress={() => router.push('/ai-rooms/create')}
          />
        </PlatformFooter>
      )}
    </>
  )
}
