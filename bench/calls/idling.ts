import { openFirstChat, openTalk, RUSSIAN } from '../../e2e/talk.ts'
import { openWorld, register } from '../../e2e/world.ts'
import { median } from '../bench.ts'
import { coresOf } from './processor.ts'

const STRETCHES = 5
const STRETCH_MS = 10_000
/** Whatever a call began has had its time to end. */
const SETTLING_MS = 10_000

/** In cores: what an idle window takes after a call, beyond one that had none. Both are measured at the same time. */
export async function idleAfterCall() {
  const world = await openWorld()
  try {
    const [{ page: anna }, { page: boris }] = await openTalk(world)
    const { page: vera } = await world.openPerson('vera', RUSSIAN)
    await register(vera, { login: 'vera2026', password: 'vera-password', name: 'Вера' })
    await openFirstChat(vera, 'bear')
    for (const page of [anna, vera]) {
      await page.locator('textarea:focus').fill('Позвоню?')
      await page.keyboard.press('Enter')
    }

    await anna.getByRole('button', { name: 'Начать аудиозвонок' }).click()
    await boris.getByRole('button', { name: 'Принять' }).click()
    await anna.getByRole('timer').waitFor()
    await boris.waitForTimeout(3000)
    await boris.getByRole('button', { name: 'Завершить' }).click()
    await anna.getByRole('dialog').waitFor({ state: 'detached' })
    await anna.waitForTimeout(SETTLING_MS)

    const more: number[] = []
    for (let stretch = 0; stretch < STRETCHES; stretch += 1) {
      const [after, without] = await Promise.all([anna, vera].map((page) => coresOf(page, STRETCH_MS)))
      more.push(after - without)
    }
    return median(more)
  } finally {
    await world.close()
  }
}
