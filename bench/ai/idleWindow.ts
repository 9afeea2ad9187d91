// A chat in which nothing happens, open in a window with a service of its own, which is this process.
import { once } from 'node:events'
import { makeGroup } from '../../e2e/group.ts'
import { coresOf } from '../calls/processor.ts'
import { inList, makeRooms, withAgents, write } from './rooms.ts'

const IDLE_MS = 60_000
/** What opening a chat and writing there begins is done. */
const SETTLING_MS = 15_000

const title = process.argv[2]
const hasAgents = title === 'Agents'

await withAgents(
  () => 'Fine.',
  async (page, world) => {
    if (hasAgents) await makeRooms(page, world, [title])
    else await makeGroup(page, title, [])
    await inList(page, title).click()
    await write(page, 'How are you?')
    if (!hasAgents) await write(page, 'Fine.')
    await page.getByRole('feed').getByText('Fine.').waitFor()
    await page.waitForTimeout(SETTLING_MS)

    process.send!('ready')
    await once(process, 'message')
    const before = process.cpuUsage()
    const cores = await coresOf(page, IDLE_MS)
    const { user, system } = process.cpuUsage(before)
    process.send!(cores + (user + system) / 1000 / IDLE_MS)
  },
)
process.exit()
