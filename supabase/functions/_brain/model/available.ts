import type { Platform } from '../../_platform/platform.ts'
import { operatorModel, operatorModels } from './choose.ts'
import { ModelFailure } from './think.ts'
import { tryModel } from './trial.ts'

/** Nothing is known of one that is only busy, or silent for a moment. */
const answers = (platform: Platform, id: string): Promise<boolean | undefined> =>
  tryModel(platform, operatorModel(platform, id)).then(
    () => true,
    (error: unknown) => (error instanceof ModelFailure && !error.later ? false : undefined),
  )

/**
 * The catalogue shows as usable what the service can really call: each model that the operator names is asked, or `only`
 * one of them. Models that the catalogue doesn't know yet come at its end.
 */
export async function noteModels(platform: Platform, only?: string) {
  const named = operatorModels(platform)
  const asked = only === undefined ? named : named.filter((id) => id === only)
  const outcomes = await Promise.all(asked.map(async (id) => ({ id, answers: await answers(platform, id) })))
  const ids = (outcome: boolean) => outcomes.flatMap((one) => (one.answers === outcome ? one.id : []))
  const [callable, refused] = [ids(true), ids(false)]
  await platform.transaction(async (query) => {
    await query(
      `insert into public.ai_model_providers (id, name, supports_tools, enabled, sort_order)
      select 'server', 'Talvek', true, true, 100 where exists (
        select from unnest($1::text[]) id where id not in (select id from public.llm_models))
      on conflict do nothing`,
      [named],
    )
    await query(
      `insert into public.llm_models (id, provider_id, name, capabilities, sort_order)
      select id, 'server', id, '{reasoning,tools}', 1000 + nth from unnest($1::text[]) with ordinality as one (id, nth)
      on conflict do nothing`,
      [named],
    )
    await query(
      `update public.llm_models m set available = now.callable,
        availability_status = case when now.callable then 'verified' else 'unavailable' end
      from (select id, id = any ($2) as callable from public.llm_models
        where id = any ($2) or id = any ($3) or id <> all ($1)) now
      where m.id = now.id and (m.available <> now.callable or m.availability_status not in ('verified', 'unavailable'))`,
      [named, callable, refused],
    )
  })
}
