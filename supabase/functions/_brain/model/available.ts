import type { Platform } from '../../_platform/platform.ts'
import { operatorModels } from './choose.ts'

/** The catalogue shows as usable what the service can really call. Models that it doesn't know yet come at its end. */
export async function noteModels(platform: Platform) {
  const ids = operatorModels(platform)
  await platform.transaction(async (query) => {
    await query(
      `insert into public.ai_model_providers (id, name, supports_tools, enabled, sort_order)
      select 'server', 'Talvek', true, true, 100 where exists (
        select from unnest($1::text[]) id where id not in (select id from public.llm_models))
      on conflict do nothing`,
      [ids],
    )
    await query(
      `insert into public.llm_models (id, provider_id, name, capabilities, sort_order)
      select id, 'server', id, '{reasoning,tools}', 1000 + nth from unnest($1::text[]) with ordinality as one (id, nth)
      on conflict do nothing`,
      [ids],
    )
    await query(
      `update public.llm_models set available = id = any ($1),
        availability_status = case when id = any ($1) then 'verified' else 'unavailable' end
      where available <> (id = any ($1)) or availability_status not in ('verified', 'unavailable')`,
      [ids],
    )
  })
}
