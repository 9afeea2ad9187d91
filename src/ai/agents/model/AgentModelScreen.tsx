/*
 * Lets a person choose which model answers for an agent or for the Brain of a room, and save that
 * choice. The settings object holds the state and the rules; the screen subscribes to its store,
 * starts the reading and draws what the chosen mode needs. Until a catalog has arrived, the
 * reading's own state is shown instead of the form. Saving goes back through the settings, and a
 * failure ends in an alert.
 */
import {
  checkmark,
  checkmarkCircle,
  gitBranchOutline,
  radioButtonOnOutline,
  saveOutline,
  serverOutline,
  sparkles,
} from 'ionicons/icons'
import { useMemo } from 'react'
import { useStore } from 'zustand'
import { useTranslation } from '../../../i18n/index.ts'
import { useScreenParams } from '../../../page/navigation/index.ts'
import { useAi } from '../../AiProvider.tsx'
import {
  ChoiceCards,
  NoteCard,
  PlatformContent,
  PlatformFooter,
  PlatformHeader,
  PlatformScreen,
  PrimaryButton,
  StillReading,
  useAlerts,
  useReading,
} from '../../kit/index.ts'
import css from './AgentModelScreen.module.css'
import { Connections } from './Connections.tsx'
import { Models } from './Models.tsx'
import { Routes } from './Routes.tsx'
import { createModelSettings, MODEL_STRATEGY_MODES } from './settings.ts'

/**
 * One icon for each mode in MODEL_STRATEGY_MODES: the cards look them up by mode id, so a new mode
 * needs an entry here too.
 */
const icons = {
  auto: sparkles,
  fixed: radioButtonOnOutline,
  dynamic: serverOutline,
  routing: gitBranchOutline,
  custom: serverOutline,
}

/**
 * Told in place of the general explanation when a save fails with the message
 * agent_model_not_adjustable.
 */
const NOT_ADJUSTABLE = 'Для этого служебного агента нет отдельной настройки модели'

/** For an agent, and for the Brain of a room. */
export function AgentModelScreen() {
  const { t } = useTranslation()
  const { agentId, roomId } = useScreenParams()
  const { platform } = useAi()
  // The store lives inside this object, so it must outlast a render: a new one on each render
  // would lose the person's choice. Another agent or room gets a fresh one, and nothing chosen for
  // the former leaks into it.
  const settings = useMemo(
    () => createModelSettings({ platform, agentId, roomId }),
    [platform, agentId, roomId],
  )
  // The key names both ids, so a room and an agent differ: "writer undefined" is an agent without
  // a room. Read can be passed bare because it relies on its closure and not on a receiver.
  const reading = useReading(settings.read, `${agentId} ${roomId}`)
  const state = useStore(settings.store)
  const { catalog, mode, isSaved, isBusy } = state
  const { tellFailure } = useAlerts()

  // The rejection ends here, which is why the button may call this with void. The settings have
  // already cleared isBusy by then, and what was chosen is still there to try again.
  const save = () =>
    settings
      .save()
      .catch((error: unknown) =>
        tellFailure(
          t('aiPlatform.states.error'),
          error,
          (error as Error).message === 'agent_model_not_adjustable' ? NOT_ADJUSTABLE : undefined,
        ),
      )

  // The catalog decides between form and waiting. A later read that fails leaves the earlier
  // catalog in the store, so the form stays. The note about a confirmed save needs a room and a
  // catalog whose source is the backend; for an agent, only the button changes to its saved label.
  return (
    <PlatformScreen>
      {roomId ? (
        <PlatformHeader
          title="Talvek Brain · модель комнаты"
          subtitle="Выбор действует только на следующие ответы Talvek Brain в этой комнате."
        />
      ) : (
        <PlatformHeader title={t('aiPlatform.models.title')} subtitle={t('aiPlatform.models.subtitle')} />
      )}
      {catalog ? (
        <>
          <PlatformContent>
            <ChoiceCards
              label={t('aiPlatform.models.title')}
              value={mode}
              onChange={settings.chooseMode}
              options={MODEL_STRATEGY_MODES.map((id) => ({
                id,
                icon: icons[id],
                title: t(`aiPlatform.models.${id}`),
                hint: t(`aiPlatform.models.${id}Hint`),
                ...(id === 'auto' && { badge: t('aiPlatform.recommended') }),
              }))}
            />
            {mode === 'fixed' && <Models settings={settings} state={state} />}
            {mode === 'routing' && <Routes routes={settings.routes} />}
            {mode === 'custom' && (
              <Connections settings={settings} state={state} agentId={agentId} again={reading.again} />
            )}
            <p className={css.source}>{t(`aiPlatform.models.source.${catalog.source}`)}</p>
            {isSaved && roomId && catalog.source === 'backend' && (
              <NoteCard accent icon={checkmarkCircle} tone="success" title="Сохранено">
                Настройка Talvek Brain подтверждена сервером для этой комнаты.
              </NoteCard>
            )}
          </PlatformContent>
          <PlatformFooter>
            <PrimaryButton
              icon={isSaved ? checkmark : saveOutline}
              label={t(isSaved ? 'aiPlatform.saved' : 'aiPlatform.save')}
              busy={isBusy}
              disabled={!settings.canSave()}
              onPress={() => void save()}
            />
          </PlatformFooter>
        </>
      ) : (
        <StillReading reading={reading} />
      )}
    </PlatformScreen>
  )
}
