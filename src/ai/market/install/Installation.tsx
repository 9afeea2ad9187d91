/*
 * Lets somebody choose where an agent goes, how freely it may act there and, for one that makes
 * videos in a room, which generator it gets, and then installs it. Rooms from the messenger state
 * and projects from the caller pass through offer on each render, so the target follows the
 * current lists and is not kept in state itself. The footer button hands that target to install,
 * which sends it with the options. After success an alert leads on to open, which navigates to the
 * place.
 */
import { downloadOutline, extensionPuzzleOutline } from 'ionicons/icons'
import { useState } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { useMessengerState } from '../../../messaging/index.ts'
import { useRouter, useScreenParams } from '../../../page/navigation/index.ts'
import { useAi } from '../../AiProvider.tsx'
import {
  type AgentListing,
  type AgentPermissions,
  type AgentTemplate,
  type AiProject,
  type Autonomy,
  DEFAULT_VIDEO_GENERATOR_ID,
  makesVideos,
} from '../../data/index.ts'
import {
  AppChip,
  capabilityLabel,
  Chips,
  ChoiceCards,
  PlatformContent,
  PlatformFooter,
  PrimaryButton,
  SectionTitle,
  useAlerts,
} from '../../kit/index.ts'
import { VideoGeneratorChips } from '../VideoGeneratorChips.tsx'
import { ConnectedServices } from './ConnectedServices.tsx'
import css from './Installation.module.css'
import { Permissions } from './Permissions.tsx'
import { TargetChips } from './TargetChips.tsx'
import { offer, type Target } from './targets.ts'

type Props = {
  listing: AgentListing
  agent: AgentTemplate
  /** What goes along: its author's proposal, or what this person has made of it. */
  permissions: AgentPermissions
  /**
   * Already narrowed by the screen to projects that this person can manage; nothing here checks it
   * again.
   */
  projects: readonly AiProject[]
}

export function Installation({ listing, agent, permissions, projects }: Props) {
  const { t } = useTranslation()
  const router = useRouter()
  const { roomId, projectId } = useScreenParams()
  const { platform } = useAi()
  const { showAlert, tellFailure } = useAlerts()
  const conversations = useMessengerState((state) => state.conversations)
  // Only the wish, undefined until a chip is pressed. What is marked and installed is target
  // below: a chosen room can drop out of the messenger state, and offer then falls back to the
  // first room or, without rooms, the first project.
  const [chosen, setChosen] = useState<Target>()
  const [autonomy, setAutonomy] = useState<Autonomy>('approval')
  // Survives a change of target to a project, where the generator chips are hidden, so going back
  // to a room finds the same choice.
  const [generatorId, setGeneratorId] = useState(DEFAULT_VIDEO_GENERATOR_ID)
  const [isBusy, setIsBusy] = useState(false)

  // With rooms r1 and r2, project p1, no origin and no choice, the chips show p1, r1, r2 while the
  // target is r1. Coming from r2 makes it fixed and the only target, but just if it passes the
  // filter here.
  const { fixed, targets, target } = offer({
    rooms: conversations
      .filter(({ aiRoom, canManageAiAgents }) => aiRoom && canManageAiAgents)
      .map(({ id, title }) => ({ type: 'room', id, name: title })),
    projects: projects.map(({ id, name }) => ({ type: 'project', id, name })),
    from: { roomId, projectId },
    chosen,
  })
  // Decides both whether the chips appear and whether the id is sent, so a generator that nobody
  // can see is never submitted.
  const choosesGenerator = target?.type === 'room' && makesVideos(agent.capabilities)

  // Works on the target passed at the press, so the request and the alert's button name the same
  // place even if the lists change meanwhile. Spreading false adds nothing, which leaves
  // videoGeneratorId out altogether for projects and for agents that make no videos.
  async function install({ type, id }: Target) {
    setIsBusy(true)
    try {
      await platform.installListing(listing.id, {
        targetType: type,
        targetId: id,
        autonomy,
        ...(choosesGenerator && { videoGeneratorId: generatorId }),
      })
      showAlert(
        t('aiPlatform.install.done'),
        t('aiPlatform.install.doneHint'),
        [{ text: t('aiPlatform.open'), onPress: () => open({ type, id }) }],
        { tone: 'success' },
      )
    } catch (error) {
      tellFailure(t('aiPlatform.states.error'), error)
    }
    // Reached after success and failure alike, because the catch doesn't rethrow; otherwise a
    // failed attempt would leave the button busy.
    setIsBusy(false)
  }
  // Pushes a new screen only when backTo reports that it could not go back to the place. The const
  // assertions keep each path paired with its own params.
  function open({ type, id }: Pick<Target, 'type' | 'id'>) {
    const [path, params] =
      type === 'room'
        ? (['/rooms/[roomId]/agents', { roomId: id }] as const)
        : (['/projects/[projectId]', { projectId: id }] as const)
    if (!router.backTo(path, params)) router.push(path, params)
  }

  // A fixed target gets a heading that names its kind and no onChange, so its chip can't be
  // pressed. Without rooms and projects there is no target: the button is disabled and TargetChips
  // offers to create a room.
  return (
    <>
      <PlatformContent>
        <SectionTitle>
          {fixed
            ? fixed.type === 'room'
              ? 'Добавить в этот чат'
              : 'Добавить в этот проект'
            : t('aiPlatform.install.where')}
        </SectionTitle>
        <TargetChips
          targets={targets}
          value={target}
          onChange={fixed ? undefined : setChosen}
          onCreate={() => router.push('/ai-rooms/create')}
        />
        <SectionTitle>Capabilities</SectionTitle>
        <p className={css.hint}>
          Устанавливаются роль, инструкции, capabilities и максимальные права. Сервисы и данные Vault не
          копируются.
        </p>
        <Chips>
          {agent.capabilities.map((capability) => (
            <AppChip key={capability} icon={extensionPuzzleOutline} label={capabilityLabel(capability)} />
          ))}
        </Chips>
        <ConnectedServices target={target} />
        {choosesGenerator && (
          <>
            <SectionTitle>{t('aiPlatform.install.videoGenerator')}</SectionTitle>
            <p className={css.hint}>{t('aiPlatform.install.videoGeneratorHint')}</p>
            <VideoGeneratorChips value={generatorId} onChange={setGeneratorId} />
          </>
        )}
        <Permissions permissions={permissions} />
        <SectionTitle>{t('aiPlatform.install.control')}</SectionTitle>
        <ChoiceCards
          label={t('aiPlatform.install.control')}
          value={autonomy}
          onChange={setAutonomy}
          options={(['advice', 'approval', 'autonomous'] as const).map((id) => ({
            id,
            title: t(`aiPlatform.autonomy.${id}`),
            hint: t(`aiPlatform.autonomy.${id}Hint`),
          }))}
        />
      </PlatformContent>
      <PlatformFooter>
        <PrimaryButton
          icon={downloadOutline}
          label={t('aiPlatform.install.action')}
          disabled={!target}
          busy={isBusy}
          onPress={() => target && void install(target)}
        />
      </PlatformFooter>
    </>
  )
}
