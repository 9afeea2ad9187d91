import type { Platform } from '../../_platform/platform.ts'
import { isOver, isWorking } from '../rules/statuses.ts'
import type { BrainTaskSnapshot } from '../rules/wire.ts'
import { say } from '../texts.ts'
import { openName } from './files.ts'
import { type Card, emptyCard, openCard, type TaskRow } from './task.ts'

export type SeenRow = Omit<TaskRow, 'log'> & {
  /** Its answer stands in the chat, or did once. */
  delivered: boolean
  images: string[] | null
  succeeded: number
  failed: number
  lost: { id: string; kind: string; name: string | null; mimeType: string; byteLength: number }[] | null
}

/** Tasks of the room $1 that person $2 may know: their own, and its runs, what came of them as far as its messages. */
export const visible = `t.conversation_id = $1 and (t.owner_id = $2 or t.run_id is not null and (
  not private.is_over(t.status) or t.updated_at >= (
    select m.sees_since from public.conversation_members m where m.conversation_id = $1 and m.user_id = $2)))`

/** To be read from `private.ai_tasks t`: what a card needs besides the task itself. */
export const seen = `t.id, t.conversation_id, t.owner_id, t.request_key, t.run_id, t.status, t.revision, t.plan_version,
  t.budget_eur::float8, t.cost_eur::float8, t.card, t.lease, t.failures, t.created_at,
  exists (select from private.ai_deliveries d
    where d.conversation_id = t.conversation_id and d.source_id = t.id::text) as delivered,
  (select array_agg(o.id::text order by o.id) from private.ai_operations o
    where o.task_id = t.id and o.tool_key = 'image.generate' and o.state = 'succeeded' and not exists (
      select from private.ai_deliveries d
      where d.conversation_id = t.conversation_id and d.source_id = o.id::text)) as images,
  (select jsonb_agg(jsonb_build_object('id', f.id, 'kind', f.kind, 'name', f.name,
      'mimeType', f.mime_type, 'byteLength', f.byte_length) order by f.id)
    from private.ai_files f where f.task_id = t.id and f.role = 'input' and not f.stored) as lost,
  (select count(*)::int from private.ai_operations o
    where o.task_id = t.id and o.plan_version < t.plan_version and o.state = 'succeeded') as succeeded,
  (select count(*)::int from private.ai_operations o
    where o.task_id = t.id and o.plan_version < t.plan_version and o.state = 'failed') as failed`

export async function snapshotOf(
  { vault }: Pick<Platform, 'vault'>,
  row: SeenRow,
  locale = 'ru',
): Promise<BrainTaskSnapshot> {
  const { status, revision } = row
  const card = (await openCard(vault, row)) ?? emptyCard(locale)
  if (status === 'failed' && !row.card) card.text = say('forgotten', locale)
  const works = isWorking(status)
  const isSpent = status === 'paused' && row.cost_eur >= row.budget_eur
  const questions =
    status === 'waiting_input'
      ? card.questions.map((question) => ({ ...question, taskId: row.id, taskRevision: revision }))
      : []
  const review = status === 'waiting_approval' ? card.review : undefined
  const { browserAction: _, ...elsewhere } = card.proposals
  // the page carries these out itself and says there what came of them
  const tellsItself = status === 'cancelled' || Object.keys(elsewhere).length > 0
  return {
    requestKey: row.request_key,
    mode: 'single',
    background: works,
    agents: card.agents.map((agent) => ({ agent })),
    finalAnswer: isSpent ? say('budget', card.locale) : card.text,
    ...(card.model && { model: card.model, provider: card.model.provider }),
    runtime: {
      version: '3',
      taskId: row.id,
      revision,
      planVersion: row.plan_version,
      status,
      budgetEur: row.budget_eur,
      usage: { estimatedCostEur: row.cost_eur },
      ...(works && card.activity && { activity: card.activity }),
    },
    ...(card.plan && {
      plan: {
        summary: card.plan.summary,
        steps: card.plan.steps.map(({ position, title }) => ({ position, title })),
      },
    }),
    ...(questions.length && { inputRequest: questions[0], inputRequests: questions }),
    ...(review && {
      review: {
        id: review.id,
        kind: review.kind,
        planVersion: review.planVersion,
        scopeHash: review.scopeHash,
        expired: review.expiresAt < Date.now(),
      },
      ...(review.toolKey && {
        approval: { id: review.id, summary: review.summary, toolKey: review.toolKey },
      }),
    }),
    ...(row.succeeded + row.failed && { priorWork: { succeeded: row.succeeded, failed: row.failed } }),
    ...(status === 'paused' && row.lost && { inputRestoration: await restorationOf({ vault }, row.lost) }),
    ...(row.images && {
      imageResults: row.images.map((operationId) => ({ taskId: row.id, operationId })),
    }),
    ...(card.sources.length && { sources: card.sources }),
    ...(card.transcript && { transcript: card.transcript }),
    ...(isOver(status) && {
      // once the chat tells what came of it, nobody is asked again
      ...(!row.delivered && proposedIn(card, row)),
      textDelivery: tellsItself ? 'legacy' : row.delivered ? 'delivered' : 'pending',
    }),
  }
}

const proposedIn = ({ proposals }: Card, { created_at }: SeenRow) =>
  Object.keys(proposals).length && { ...proposals, proposedAt: new Date(created_at).toISOString() }

async function restorationOf(platform: Pick<Platform, 'vault'>, lost: NonNullable<SeenRow['lost']>) {
  const documents = lost.filter(({ kind }) => kind === 'document')
  return {
    images: lost.filter(({ kind }) => kind === 'image').map(({ id, mimeType }) => ({ id, mimeType })),
    documents: await Promise.all(
      documents.map(async ({ id, name, mimeType, byteLength }) => ({
        id,
        name: await openName(platform, name),
        mimeType,
        byteLength,
      })),
    ),
  }
}
