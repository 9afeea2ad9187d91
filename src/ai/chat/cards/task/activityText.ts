/*
 * Puts a task's status and activity into the two lines of the working row. The phase is settled
 * first, and both lines depend on it: the title joins the agents' names with a sentence from
 * lineOf, and the hint is the current step or, without one, a text for the phase. The title's
 * separator matters, because AiThinkingRow splits at it.
 */
import type {
  BrainActivity,
  BrainRuntime,
  BrainTaskStatus,
} from '../../../../../supabase/functions/_brain/rules/wire.ts'
import type { Translate } from '../../../../i18n/index.ts'
import { isWorking } from '../../../../../supabase/functions/_brain/rules/statuses.ts'
import { localizedAgentName, localizedConnectionName } from '../../../kit/labels.ts'

type Phase = NonNullable<BrainActivity['phase']>

const MOST_NAMES = 4
const OUR_OWN = ['ruvo-internal', 'ruvo-room']

/** These say more than the activity, which may be older. */
const phases: Partial<Record<BrainTaskStatus, Phase>> = {
  queued: 'queued',
  planning: 'planning',
  waiting_external: 'waiting_external',
  verifying: 'verifying',
}

/** Who is at work and on what, and at which step. */
export function brainActivityText(
  { runtime }: { runtime: Pick<BrainRuntime, 'status' | 'activity'> },
  t: Translate,
): { title: string; hint: string } {
  const { status } = runtime
  // Activity left over from a task that no longer works is ignored, its agents and step included.
  const activity = isWorking(status) ? runtime.activity : undefined
  // A queued task with a tool in its activity is still shown as queued. Waiting to retry isn't in
  // the table, so there the activity's phase goes first, and retrying is said when it has none.
  const phase =
    phases[status] ?? activity?.phase ?? (status === 'waiting_retry' ? 'retrying' : ('thinking' as const))
  const names = (activity?.agents ?? [])
    .slice(0, MOST_NAMES)
    .map(({ id, name }) => localizedAgentName(t, id, name))
  const { step } = activity ?? {}
  return {
    title: `${names.join(', ') || 'Talvek Brain'} · ${lineOf(phase, activity?.tool, t)}`,
    hint: step
      ? `${t('brainActivity.step', { number: step.position })} · ${step.title}`
      : t(`brainActivity.detail.${phase}`),
  }
}

function lineOf(phase: Phase, tool: BrainActivity['tool'], t: Translate): string {
  const line = t(`brainActivity.${phase}`)
  const isUsed = phase === 'tool'
  // A tool changes the sentence only while it is used or waited for; in other phases it may still
  // be there, but says nothing.
  if (!tool || !(isUsed || phase === 'waiting_external')) return line
  const { key, operation, connectionType } = tool
  // Our own connections get no service name, and the branches below take that as a sign to use the
  // general wording.
  const service = OUR_OWN.includes(connectionType)
    ? ''
    : localizedConnectionName(t, connectionType, t('brainActivity.service'))
  // These keys are checked before the operation, or making an image would read like any other
  // action.
  if (key === 'image.generate') return t(isUsed ? 'brainActivity.image' : 'brainActivity.imageWaiting')
  if (key === 'video.generate') return t(isUsed ? 'brainActivity.video' : 'brainActivity.videoWaiting')
  if (key === 'content.publish' && service)
    return t(isUsed ? 'brainActivity.publish' : 'brainActivity.publishWaiting', { service })
  if (!isUsed) return service ? t('brainActivity.serviceWaiting', { service }) : line
  if (operation === 'read')
    return service ? t('brainActivity.readService', { service }) : t('brainActivity.read')
  if (operation === 'draft') return t('brainActivity.draft')
  return service ? t('brainActivity.useService', { service }) : line
}
