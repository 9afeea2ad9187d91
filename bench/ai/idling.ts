import { makeGroup } from '../../e2e/group.ts'
import { coresOf } from '../calls/processor.ts'
import { inList, makeRooms, withAgents, write } from './rooms.ts'

/** Long enough for everything that comes round once a minute to come in each. */
const STRETCH_MS = 60_000
/** What opening a chat and writing there begins is done. */
const SETTLING_MS = 15_000

/** In cores: a room with agents, beyond a group of people. The service is this process. */
export const idleInRoom = () =>
  withAgents(
    () => 'Fine.',
    async (page, world) => {
      await makeRooms(page, world, ['Agents'])
      await makeGroup(page, 'People', [])
      const stretch = async (title: string) => {
        await page.waitForTimeout(1000) // a press right after rows have moved is meant for the chat before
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
      return (await stretch('Agents')) - (await stretch('People'))
    },
  )
