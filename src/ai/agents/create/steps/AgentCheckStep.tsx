/*
 * Runs the check of the draft and shows how it went. Pressing the button calls the maker, which
 * asks the platform and writes the answer to the store; the outcome and the list of single checks
 * are then drawn from there. The result decides whether the wizard can go on, since this step is
 * done when testPassed is true.
 */
import {
  alertCircleOutline,
  checkmarkCircle,
  closeCircle,
  flaskOutline,
  shieldCheckmarkOutline,
} from 'ionicons/icons'
import { useTranslation } from '../../../../i18n/index.ts'
import { Icon } from '../../../../ui/index.ts'
import { PrimaryButton, Stack, SurfaceCard, useAlerts } from '../../../kit/index.ts'
import { AddKeyButton } from './AgentModelStep.tsx'
import css from './AgentCheckStep.module.css'
import type { StepProps } from './step.ts'

/**
 * These are the keys of the answer's checks, in the order they are listed.
 */
const checks = ['identity', 'instructions', 'model', 'provider', 'tools', 'permissions'] as const
/**
 * The outcome's name is also a class in the style sheet, and title is the end of a text key.
 */
const looks = {
  passed: { icon: checkmarkCircle, title: 'testPassed' },
  failed: { icon: alertCircleOutline, title: 'testNeedsFix' },
  unknown: { icon: flaskOutline, title: 'sandbox' },
} as const

export function AgentCheckStep({ maker, state: { draft, checked, busy } }: StepProps) {
  const { t } = useTranslation()
  const { tellFailure } = useAlerts()
  const isCustom = draft.modelStrategy.mode === 'custom'
  // testPassed comes first because leaving the step clears checked but not testPassed: coming back
  // to an unchanged draft still shows "passed", without the list. Unknown covers a draft not
  // checked yet and a check that threw, as both leave checked null.
  const outcome = draft.testPassed ? 'passed' : checked ? 'failed' : 'unknown'
  const { icon, title } = looks[outcome]

  // The maker resets the outcome and then throws the error on, so it has to be caught here to be
  // told.
  const check = () =>
    maker.check().catch((error: unknown) => tellFailure(t('aiPlatform.agentCreate.testFailed'), error))

  // The provider line concerns one's own endpoint and is left out for other modes. If that check
  // is the one that failed, a button to add a key appears below.
  return (
    <Stack>
      <SurfaceCard>
        <div className={css.outcome} role="status">
          <Icon icon={icon} size={34} className={css[outcome]} />
          <h3>{t(`aiPlatform.agentCreate.${title}`)}</h3>
          <p>{t('aiPlatform.agentCreate.sandboxHint')}</p>
        </div>
        {checked && (
          <ul className={css.checks}>
            {checks
              .filter((key) => key !== 'provider' || isCustom)
              .map((key) => (
                <li key={key} data-passed={checked.checks[key]}>
                  <Icon
                    icon={checked.checks[key] ? checkmarkCircle : closeCircle}
                    className={css[checked.checks[key] ? 'passed' : 'failed']}
                  />
                  {t(`aiPlatform.agentCreate.checks.${key}`)}
                </li>
              ))}
          </ul>
        )}
      </SurfaceCard>
      <PrimaryButton
        secondary={draft.testPassed}
        icon={shieldCheckmarkOutline}
        label={t('aiPlatform.agentCreate.runTest')}
        busy={busy === 'checking'}
        onPress={() => void check()}
      />
      {isCustom && checked && !checked.checks.provider && <AddKeyButton agentId={draft.id} />}
    </Stack>
  )
}
