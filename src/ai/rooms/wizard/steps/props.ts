/*
 * Hands a wizard step the actions and the state to render.
 */
import type { Wizard, WizardState } from '../wizard.ts'

export type StepProps = { wizard: Wizard; state: WizardState }
