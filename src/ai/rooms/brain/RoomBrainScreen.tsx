/*
 * Shows a room's Brain: its model, objective, agreed plan, memories and latest events. useBrain
 * creates one state object for the screen and starts it; the screen subscribes to its store and
 * draws whatever is there. Actions go the other way, through brain.refresh and brain.updateMemory,
 * and come back as a changed store. Failures take a separate path, from a callback into React
 * state and from there into an alert.
 */
import { hardwareChipOutline, shieldCheckmark } from 'ionicons/icons'
import { useEffect, useEffectEvent, useState } from 'react'
import { useStore } from 'zustand'
import { useAuth } from '../../../accounts/index.ts'
import { useTranslation } from '../../../i18n/index.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import { Icon, useAppAlert } from '../../../ui/index.ts'
import { useAi } from '../../AiProvider.tsx'
import {
  ActionRow,
  AgentFace,
  PlatformContent,
  PlatformHeader,
  PlatformScreen,
  SectionTitle,
  StillReading,
  SurfaceCard,
  RowsCard,
} from '../../kit/index.ts'
import { wordsIn as wordsOfPlans } from '../automation/words.ts'
import { agreedPlan } from '../plan.ts'
import { strategyLine } from '../strategyLine.ts'
import { useRoomId } from '../useRoomId.ts'
import { type BrainFailure, createBrainState } from './brainState.ts'
import { BrainStep } from './BrainStep.tsx'
import { MemoryCard } from './MemoryCard.tsx'
import { objectiveText } from './memoryText.ts'
import css from './RoomBrainScreen.module.css'
import { wordsIn } from './words.ts'

/**
 * Counts from the start of the list in the order it arrives; nothing is sorted here.
 */
const SHOWN_EVENTS = 10

/** What a room's Brain aims at, plans and remembers. */
export function RoomBrainScreen() {
  const { t, language } = useTranslation()
  const words = wordsIn(language)
  const router = useRouter()
  const roomId = useRoomId()
  const brain = useBrain(roomId)
  // No selector is given, so a change to any part of the store draws the whole screen again.
  const { overview, model, loading, busyMemoryId } = useStore(brain.store)
  // The defaults cover the time before the first overview, when there is nothing to take the lists
  // from.
  const { memories = [], events = [] } = overview ?? {}
  const workflow = overview && agreedPlan(overview)
  // Forgotten memories may still be in the overview, so they are left out here. The note for an
  // empty memory depends on this list, and thus also appears when all of them are forgotten.
  const remembered = memories.filter(({ status }) => status !== 'forgotten')
  // An empty objective falls through to the plan's goal just like a missing one, which ?? would
  // not do. With neither, the card shows a dash.
  const objective = overview?.brain?.objective || workflow?.goal

  return (
    <PlatformScreen>
      <PlatformHeader title="Talvek Brain" subtitle={words.subtitle} />
      {!overview ? (
        <StillReading reading={{ failed: !loading, again: () => void brain.refresh() }} />
      ) : (
        <PlatformContent>
          <SurfaceCard accent>
            <div className={css.brain}>
              <AgentFace id="ruvo-brain" avatar="🧠" size={52} />
              <div>
                <h2>
                  Talvek Brain
                  <Icon icon={shieldCheckmark} size={16} />
                </h2>
                <p>{words.subtitle}</p>
              </div>
            </div>
          </SurfaceCard>
          {workflow && !overview.available && <p className={css.unavailable}>{words.unavailable}</p>}

          <SectionTitle>{words.model}</SectionTitle>
          <RowsCard>
            <ActionRow
              icon={hardwareChipOutline}
              title="Talvek Brain"
              subtitle={model ? strategyLine(t, model) : t('aiPlatform.states.loading')}
              onPress={() => router.push('/rooms/[roomId]/brain/model', { roomId })}
            />
          </RowsCard>

          <SectionTitle>{words.objective}</SectionTitle>
          <SurfaceCard>{objective ? objectiveText(objective) : '—'}</SurfaceCard>

          <SectionTitle>
            {workflow ? `${words.workflow} · ${words.version} ${workflow.version}` : words.workflow}
          </SectionTitle>
          <SurfaceCard>
            {workflow ? (
              <ol>
                {workflow.steps.map((step, at) => (
                  <BrainStep key={step.id} step={step} number={at + 1} />
                ))}
              </ol>
            ) : (
              <p className={css.quiet}>{wordsOfPlans(language).noWorkflowHint}</p>
            )}
          </SurfaceCard>

          <SectionTitle>{words.memory}</SectionTitle>
          <div className={css.cards}>
            {remembered.map((memory) => (
              <MemoryCard
                key={memory.id}
                memory={memory}
                busy={memory.id === busyMemoryId}
                onChange={(status) => void brain.updateMemory(memory, status)}
              />
            ))}
            {!remembered.length && (
              <SurfaceCard>
                <p className={css.quiet}>{words.emptyMemory}</p>
              </SurfaceCard>
            )}
          </div>

          {events.length > 0 && (
            <>
              <SectionTitle>{words.activity}</SectionTitle>
              <SurfaceCard>
                <ul className={css.events}>
                  {events.slice(0, SHOWN_EVENTS).map(({ id, type, summary, createdAt }) => (
                    <li key={id}>
                      {summary || type.replaceAll('_', ' ')}
                      <time dateTime={createdAt}>
                        {new Date(createdAt).toLocaleString(language, {
                          dateStyle: 'short',
                          timeStyle: 'short',
                        })}
                      </time>
                    </li>
                  ))}
                </ul>
              </SurfaceCard>
            </>
          )}
        </PlatformContent>
      )}
    </PlatformScreen>
  )
}

/**
 * Ties the Brain's state, which lives outside React's rendering, to this screen: creates it, shows
 * it and turns its failures into alerts.
 */
function useBrain(roomId: string) {
  const words = wordsIn(useTranslation().language)
  const { platform } = useAi()
  const userId = useAuth().user?.id ?? ''
  const { showAlert } = useAppAlert()
  // The code is wrapped in an object so that the same failure twice in a row is still a new value.
  // With the bare code React would see no change, and the second alert would be missing.
  const [failure, setFailure] = useState<{ code: BrainFailure }>()
  // The initializer runs for the first render only, so the state keeps the room, user and platform
  // of that moment; a later roomId or userId doesn't reach it. The callback passes the code to
  // setFailure, which stays the same between renders, and so holds on to no outdated words or
  // showAlert.
  const [brain] = useState(() =>
    createBrainState({ roomId, userId, platform, tellOfFailure: (code) => setFailure({ code }) }),
  )
  // An effect event sees the latest words and showAlert without being a dependency. If they were
  // dependencies of the effect below, changing the language would show an old failure again.
  const tell = useEffectEvent((code: BrainFailure) =>
    showAlert(words.error, words.memoryErrors[code], undefined, { tone: 'danger' }),
  )
  // Does nothing on mount, when there is no failure yet; afterwards it runs once for each new
  // failure object.
  useEffect(() => {
    if (failure) tell(failure.code)
  }, [failure])
  // The arrow returns the result of show(), which React takes as the effect's cleanup. Putting
  // braces around the call without a return would lose it.
  useEffect(() => brain.show(), [brain])
  return brain
}
