/*
 * Sets the stage for measurements of rooms with agents. A scripted model, a world that is pointed
 * at it and one registered person are opened around the measuring function and closed after it.
 * Within that function, rooms are made through the page and given their agent by direct inserts,
 * then found in the list and written to by the small helpers.
 */
import type { Page } from 'playwright-core'
import { makeGroup } from '../../e2e/group.ts'
import { openWorld, register, type World } from '../../e2e/world.ts'
import { type ModelReply, startScriptedModel } from '../../supabase/functions/_brain/testing/model.ts'

const WRITER = 'ruvo-core-021'

/** One person and a model that says what it is told. */
export async function withAgents<T>(
  answer: (said: string) => ModelReply,
  measure: (page: Page, world: World) => Promise<T>,
): Promise<T> {
  const model = await startScriptedModel(({ said }) => answer(said))
  // The model's address exists only after its start, and it is put in place before the world
  // opens.
  Object.assign(process.env, {
    TALVEK_AI_URL: model.url,
    TALVEK_AI_MODELS: 'small',
    TALVEK_LOCAL_ADDRESSES: '1',
  })
  const world = await openWorld({ switches: ['AI_PLATFORM_ENABLED'] })
  try {
    const { page } = await world.openPerson('anna')
    await register(page, { login: 'anna2026', password: 'anna-password', name: 'Anna' })
    return await measure(page, world)
  } finally {
    // Runs also when the measurement throws; the world goes before the model it talks to.
    await world.close()
    await model.close()
  }
}

/** Groups of their own, each with an agent that may work. They stay in the list as they were made, the newest on top. */
export async function makeRooms(
  page: Page,
  { service }: World,
  titles: readonly string[],
): Promise<string[]> {
  const ids: string[] = []
  for (const title of titles) {
    await makeGroup(page, title, [])
    // The newest conversation is taken for the one just made, which is why groups are made one
    // after another and not at once.
    const [{ id }] = await service.query<{ id: string }>(
      'select id from public.conversations order by created_at desc limit 1',
    )
    await service.query('insert into public.ai_rooms (conversation_id) values ($1)', [id])
    await service.query(
      `insert into public.ai_room_agent_installations (conversation_id, template_id, installed_by, autonomy_level)
        select id, $2, created_by, 'approval' from public.conversations where id = $1`,
      [id, WRITER],
    )
    ids.push(id)
  }
  // The agents were added past the page, which therefore loads its state anew.
  await page.reload()
  return ids
}

/**
 * Matches part of the text, so titles must not contain each other: "After 10 tasks" is not found
 * within "After 1000 tasks".
 */
export const inList = (page: Page, title: string) => page.getByRole('listitem').filter({ hasText: title })

/**
 * `fill` also focuses the field, which is where Enter then goes. Nothing here waits for the
 * message to be sent.
 */
export async function write(page: Page, text: string) {
  await page.locator('textarea:visible').fill(text)
  await page.keyboard.press('Enter')
}
