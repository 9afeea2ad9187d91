import { median } from '../bench.ts'
import { noteFrames, timeOf } from '../frames.ts'
import { inList, makeRooms, withAgents, write } from './rooms.ts'

const TIMES = 10

/** In milliseconds: from Enter to the answer on the screen, of a model that thinks so long. The first is left out. */
export const answerTime = (thinkingMs: number) =>
  withAgents(
    (said) => ({
      text: `Answer ${[...said.matchAll(/Question (\d+)/g)].at(-1)?.[1] ?? ''}.`,
      after: thinkingMs,
    }),
    async (page, world) => {
      await makeRooms(page, world, ['Agents'])
      await inList(page, 'Agents').click()
      await noteFrames(page)
      const times: number[] = []
      for (let nth = 0; nth <= TIMES; nth += 1) {
        const ask = () => write(page, `Question ${nth}`)
        times.push(await timeOf(page, 'keydown', ask, 'article', `Answer ${nth}.`))
        await page.waitForTimeout(3000)
      }
      return median(times.slice(1))
    },
  )
