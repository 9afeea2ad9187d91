import { makeGroup } from '../../e2e/group.ts'
import { median } from '../bench.ts'
import { coresOf } from '../calls/processor.ts'
import { inList, makeRooms, withAgents, write } from './rooms.ts'

const TURNS = 3
const STRETCH_MS = 20_000
/** What opening a chat begins is done. */
const SETTLING_MS = 5000

/** In cores, a minute for each by turns: a room with agents, beyond a group of people. The service is this process. */
export const idleInRoom = () =>
  withAgents(
    () => 'Fine.',
    async (page, world) => {
      await makeRooms(page, world, ['Agents'])
      await makeGroup(page, 'People', [])
      const stretch = async (title: string) => {
        await inList(page, title).click()
        await page.waitForTimeout(SETTLING_MS)
        const before = process.cpuUsage()
        const cores = await coresOf(page, STRETCH_MS)
        const { user, system } = process.cpuUsage(before)
        return cores + (user + system) / 1000 / STRETCH_MS
      }
      for (const title of ['Agents', 'People']) {
        await inList(page, title).click()
        await write(page, 'How are you?')
        if (title === 'Agents') await page.getByRole('feed').getByText('Fine.').waitFor()
        else await write(page, 'Fine.')
      }
      const more: number[] = []
      for (let turn = 0; turn < TURNS; turn += 1) {
        more.push((await stretch('Agents')) - (await stretch('People')))
      }
      return median(more)
    },
  )
