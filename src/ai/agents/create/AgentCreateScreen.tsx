/*
 * Leads through the making of an agent, step by step, and publishes it at the end. The draft, the
 * step number and the busy mark live in the maker's store; the screen subscribes to it and hands
 * both maker and state to the step shown. Steps change the draft through the maker, and isStepDone
 * then decides whether the button at the bottom can be pressed. That button saves and goes on, or
 * publishes on the last step.
 */
import { arrowForward, cloudUploadOutline } from 'ionicons/icons'
import { useState } from 'react'
import { useStore } from 'zustand'
import { type TextKey, useTranslation } from '../../../i18n/index.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import { useAi } from '../../AiProvider.tsx'
import { PlatformSteps, PrimaryButton, useAlerts } from '../../kit/index.ts'
import css from './AgentCreateScreen.module.css'
import { CHECK_STEP, createAgentMaker, isStepDone, STEPS } from './maker.ts'
import { AgentBasicsStep } from './steps/AgentBasicsStep.tsx'
import { AgentCapabilitiesStep } from './steps/AgentCapabilitiesStep.tsx'
import { AgentCheckStep } from './steps/AgentCheckStep.tsx'
import { AgentModelStep } from './steps/AgentModelStep.tsx'
import { AgentPermissionLimitsStep } from './steps/AgentPermissionLimitsStep.tsx'
import { AgentPricingStep } from './steps/AgentPricingStep.tsx'
import { AgentReviewStep } from './steps/AgentReviewStep.tsx'
import { AgentRoleStep } from './steps/AgentRoleStep.tsx'

/**
 * The order is the step numbering: step 1 is views[0], and CHECK_STEP, 6, is views[5]. Moving a
 * view means changing isStepDone, CHECK_STEP and the numbered step texts too, and the length must
 * stay equal to STEPS.
 */
const views = [
  AgentBasicsStep,
  AgentRoleStep,
  AgentModelStep,
  AgentCapabilitiesStep,
  AgentPermissionLimitsStep,
  AgentCheckStep,
  AgentPricingStep,
  AgentReviewStep,
]

export function AgentCreateScreen() {
  const { t } = useTranslation()
  const router = useRouter()
  const { platform } = useAi()
  const { showAlert, tellFailure } = useAlerts()
  // Made in the state initializer, so the same maker, and with it the draft and its random id,
  // outlasts renders. Called in the body, it would start an empty draft on each render.
  const [maker] = useState(() => createAgentMaker({ platform }))
  const state = useStore(maker.store)
  const { step, busy } = state
  const isLast = step === STEPS
  const Step = views[step - 1]
  const say = (part: 'title' | 'hint') => t(`aiPlatform.agentCreate.steps.${step}.${part}` as TextKey)

  // A false from the maker means the platform refused the draft as invalid, so the person is
  // offered the check step instead of an error. Other failures are thrown on to press.
  async function publish() {
    if (await maker.publish())
      showAlert(
        t('aiPlatform.agentCreate.sent'),
        t('aiPlatform.agentCreate.sentHint'),
        [
          {
            text: t('aiPlatform.open'),
            // Going back to a list that is already open comes first; replacing this screen is for
            // when backTo reports that it couldn't.
            onPress: () => router.backTo('/agents') || router.replace('/agents'),
          },
        ],
        { tone: 'success' },
      )
    else
      showAlert(
        t('aiPlatform.agentCreate.sandbox'),
        t(`aiPlatform.agentCreate.steps.${CHECK_STEP}.hint`),
        [
          { text: t('aiPlatform.cancel'), style: 'cancel' },
          { text: t('aiPlatform.agentCreate.runTest'), onPress: () => maker.goTo(CHECK_STEP) },
        ],
        { tone: 'warning' },
      )
  }
  // Both ways are async, so one catch tells of a failed save and a failed publication alike. After
  // a failed save the step stays where it is, and the press can be repeated.
  const press = () =>
    (isLast ? publish() : maker.next()).catch((error: unknown) =>
      tellFailure(t('aiPlatform.states.error'), error),
    )

  return (
    <PlatformSteps
      title={t('aiPlatform.agentCreate.title')}
      subtitle={t('aiPlatform.agentCreate.step', { step })}
      step={step}
      steps={STEPS}
      onBack={step > 1 ? () => maker.goTo(step - 1) : undefined}
      footer={
        <PrimaryButton
          icon={isLast ? cloudUploadOutline : arrowForward}
          label={t(isLast ? 'aiPlatform.agentCreate.createPrivate' : 'aiPlatform.continue')}
          busy={busy === 'saving'}
          disabled={!isStepDone(state)}
          onPress={() => void press()}
        />
      }
    >
      <h2 className={css.title}>{say('title')}</h2>
      <p className={css.hint}>{say('hint')}</p>
      <Step maker={maker} state={state} />
    </PlatformSteps>
  )
}
