/*
 * Leads through making a room in steps, from the task to opening its chat. A wizard object owns
 * the state and the actions; this screen subscribes to its store, picks the view for the current
 * step and hands both down. Its footer button plans on the first step, creates on the last and
 * just moves on in between.
 */
import { arrowForward, chatbubbleEllipses } from 'ionicons/icons'
import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { i18n, useTranslation } from '../../../i18n/index.ts'
import { useMessenger } from '../../../messaging/index.ts'
import { useLeaveGuard, useRouter, useScreenParams } from '../../../page/navigation/index.ts'
import { useAppAlert } from '../../../ui/index.ts'
import { useAi } from '../../AiProvider.tsx'
import { PlatformSteps, PrimaryButton } from '../../kit/index.ts'
import { useChatAhead } from '../parts/useChatAhead.ts'
import { RoomAutonomyStep } from './steps/RoomAutonomyStep.tsx'
import { RoomConnectionsStep } from './steps/RoomConnectionsStep.tsx'
import { RoomTaskStep } from './steps/RoomTaskStep.tsx'
import { RoomTeamStep } from './steps/RoomTeamStep.tsx'
import { createWizard, STEPS } from './wizard.ts'

/**
 * In the order of the steps, which count from 1: step 3 shows `views[2]`, the connections. A view
 * added or moved here has to agree with `STEPS`.
 */
const views = [RoomTaskStep, RoomTeamStep, RoomConnectionsStep, RoomAutonomyStep]

export function CreateAiRoomScreen() {
  const { t } = useTranslation()
  const wizard = useWizard()
  const state = useStore(wizard.store)
  const { step, task, chosen, busy, projectId } = state
  // What `followProject` returns is handed to React as the effect's cleanup, so following one
  // project can end before the next begins.
  useEffect(() => wizard.followProject(projectId), [wizard, projectId])
  useChatAhead()
  // Asks the store at the moment of leaving, not the state of some earlier render.
  useLeaveGuard(() => wizard.store.getState().busy !== 'creating') // a half-made room would stay behind

  const Step = views[step - 1]
  const isLast = step === STEPS
  const back = () => {
    if (busy !== 'creating') wizard.goTo(step - 1)
  }
  // The first step doesn't move on by itself here: planning is started and the rest is left to the
  // wizard.
  const next = () => (step === 1 ? void wizard.plan() : isLast ? void wizard.create() : wizard.goTo(step + 1))

  // Adding a project doesn't make the footer button busy, as the sheet for it shows that itself.
  // The first step needs a task that isn't blank, the later ones at least one entry in `chosen`.
  return (
    <PlatformSteps
      title={t('aiPlatform.create.title')}
      subtitle={t('aiPlatform.create.step', { step })}
      step={step}
      steps={STEPS}
      onBack={step > 1 ? back : undefined}
      footer={
        <PrimaryButton
          icon={isLast ? chatbubbleEllipses : arrowForward}
          label={t(isLast ? 'aiPlatform.create.openChat' : 'aiPlatform.continue')}
          busy={!!busy && busy !== 'addingProject'}
          disabled={step === 1 ? !task.trim() : !chosen.length}
          onPress={next}
        />
      }
    >
      <Step wizard={wizard} state={state} />
    </PlatformSteps>
  )
}

function useWizard() {
  const { platform } = useAi()
  const messenger = useMessenger()
  const router = useRouter()
  const { showAlert } = useAppAlert()
  const { projectId = '' } = useScreenParams()
  // The initializer runs once per mount, so the wizard and what was entered survive every render.
  // The project id from the address is therefore only a starting value.
  const [wizard] = useState(() =>
    createWizard({
      platform,
      messenger,
      projectId,
      showAlert: (title, message, tone) => showAlert(title, message, undefined, tone && { tone }),
      openChat: (id, text) => router.replace('/chat/[id]', { id, text }),
      t: i18n.t,
    }),
  )
  return wizard
}
