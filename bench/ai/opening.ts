/*
 * Times how long a room takes to show its open question when many finished tasks lie behind it.
 * One real task is finished in each room and multiplied in the database, then a second one is left
 * open with a question. After a reload the rooms are opened in turn, always coming from a neutral
 * room, and the median for each count is returned in the order given.
 */
import type { World } from '../../e2e/world.ts'
import { median } from '../bench.ts'
import { inList, makeRooms, withAgents, write } from './rooms.ts'

const OPENINGS = 15
const QUESTION = { question: 'For whom?', options: [{ label: 'Friends' }, { label: 'Colleagues' }] }

/** In milliseconds: from the click to the question of the one open task, in rooms with so many finished ones. */
export const openRooms = (finished: readonly number[]) =>
  withAgents(
    (said) =>
      said.includes('Invite') ? { calls: [{ tool: 'ask', input: { questions: [QUESTION] } }] } : 'Done',
    async (page, world) => {
      const titles = finished.map((count) => `After ${count} tasks`)
      // The extra room is where each opening starts from.
      const rooms = await makeRooms(page, world, [...titles, 'Elsewhere'])
      for (const [index, title] of titles.entries()) {
        await inList(page, title).click()
        await write(page, 'Hello')
        await page.getByRole('feed').getByText('Done').waitFor()
        // "Hello" has already finished one task, so a count of 1,000 needs 999 copies. It must
        // come before the invitation, while that task is the room's only one.
        await repeatTask(world, rooms[index], finished[index] - 1)
        await write(page, 'Invite somebody')
        await page.getByText(QUESTION.question).waitFor()
      }
      await page.reload() // what is known by now would show at once

      const times = titles.map(() => [] as number[])
      // The rooms alternate within a turn, so a slow spell of the machine touches both figures.
      for (let turn = 0; turn < OPENINGS; turn += 1) {
        for (const [index, title] of titles.entries()) {
          await inList(page, 'Elsewhere').click()
          // Each room shows the same question. Were the former one still there, the wait after the
          // click would end at once.
          await page.getByText(QUESTION.question).waitFor({ state: 'detached' })
          const since = performance.now()
          await inList(page, title).click()
          await page.getByText(QUESTION.question).waitFor()
          times[index].push(performance.now() - since)
        }
      }
      return times.map(median)
    },
  )

/** The room's only task so far, so many more times. */
const repeatTask = ({ service }: World, room: string, times: number) =>
  service.query(
    `insert into private.ai_tasks (conversation_id, owner_id, request_key, status, due_at, card, created_at)
      select conversation_id, owner_id, gen_random_uuid(), status, null, card, created_at - n * interval '1 minute'
      from private.ai_tasks, generate_series(1, $2::int) n where conversation_id = $1`,
    [room, times],
  )
