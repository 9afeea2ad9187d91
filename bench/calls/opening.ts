/*
 * Times how long the list of calls takes to appear for people who differ in how many chats they
 * have. One world holds them all: each registers, gets a history written straight into the
 * database and reloads. Then the pages are clicked by turns, one at a time, and the medians come
 * back in the order of `chats`.
 */
import type { Page } from 'playwright-core'
import { RUSSIAN } from '../../e2e/talk.ts'
import { openWorld, register, type World } from '../../e2e/world.ts'
import { median } from '../bench.ts'
import { noteFrames, timeOf } from '../frames.ts'

const CALLS_IN_CHAT = 10
const OPENINGS = 15

/** In milliseconds: from the click to the newest calls, for people with so many chats. */
export async function openCalls(chats: readonly number[]) {
  const world = await openWorld()
  try {
    // Enough for the largest count, since everybody shares these friends: for counts of 10 and 500
    // there are 500, of which `makeHistory` takes 10 for one person and 500 for the other.
    await makeFriends(world, Math.max(...chats))
    const pages = await Promise.all(
      chats.map(async (count) => {
        const login = `has_${count}_chats`
        const { page } = await world.openPerson(login, RUSSIAN)
        await register(page, { login, password: 'a-password', name: 'Анна' })
        await makeHistory(world, login, count)
        // The rows went in behind the page's back, so it has to load again to start with them.
        // `noteFrames` must come later: a loading drops what it installs.
        await page.reload()
        await page.locator('aside li').first().waitFor()
        await page.waitForTimeout(5000) // what comes with a start is done
        await noteFrames(page)
        return page
      }),
    )
    const times = pages.map(() => [] as number[])
    for (let turn = 0; turn < OPENINGS; turn += 1)
      for (const [index, page] of pages.entries()) times[index].push(await open(page))
    return times.map(median)
  } finally {
    await world.close()
  }
}

async function open(page: Page) {
  const icon = page.getByRole('button', { name: 'Звонки', exact: true })
  const time = await timeOf(page, 'click', () => icon.click(), '[aria-label^="Перезвонить"]')
  // Back to where the icon is, or the next turn would have nothing to click. This is outside the
  // measured time.
  await page.getByRole('button', { name: 'Назад' }).click()
  await icon.waitFor()
  return time
}

/**
 * Fills `auth.users` alone, while `makeHistory` finds friends by handle in `public.profiles`: a
 * profile has to come into being with each user.
 */
const makeFriends = ({ service }: World, count: number) =>
  service.query(
    `insert into auth.users (id, raw_user_meta_data)
      select gen_random_uuid(), jsonb_build_object('handle', 'friend_' || n) from generate_series(1, $1::int) n`,
    [count],
  )

/** A chat with each of so many friends, and calls in all of them. */
const makeHistory = ({ service }: World, login: string, chats: number) =>
  service.query(
    `with pairs as (
        select gen_random_uuid() as chat, me.id as me, friend.id as friend from public.profiles me, public.profiles friend
        where me.handle = $1 and friend.handle like 'friend%' order by friend.handle limit $2),
      made as (insert into public.conversations (id, kind, created_by, direct_key)
        select chat, 'direct', me, least(me, friend) || ':' || greatest(me, friend) from pairs),
      members as (insert into public.conversation_members (conversation_id, user_id)
        select chat, unnest(array[me, friend]) from pairs),
      calls as (insert into public.audio_calls (conversation_id, caller_id, callee_id, media_kind, status, created_at)
        select chat, friend, me, 'audio', 'missed', now() - n * interval '1 hour' from pairs, generate_series(1, $3::int) n
        returning id, caller_id, callee_id)
      insert into public.audio_call_participants (call_id, user_id, status)
        select id, unnest(array[caller_id, callee_id]), unnest(array['left', 'missed']) from calls`,
    [login, chats, CALLS_IN_CHAT],
  )
