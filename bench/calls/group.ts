/*
 * Compares the processor time of a window in a voice call of five with that of an almost empty
 * page that has four connections. Anna calls the other four from a group, and the bare window then
 * connects to the same four directly. Once both hear their four voices, they are measured over the
 * same seconds. The windows and the temporary folder are cleared away in any case.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { makeGroup } from '../../e2e/group.ts'
import { openWindow } from '../../e2e/window.ts'
import { openWorld, register } from '../../e2e/world.ts'
import { emptyShell } from '../emptyShell.ts'
import { bareAccept, bareOffer, joinBare } from './bare.ts'
import { heardSince, noteVoices } from './listening.ts'
import { coresOf } from './processor.ts'

/**
 * The first one makes the group and starts the call; the others accept.
 */
const PEOPLE = ['anna', 'boris', 'vera', 'gleb', 'dina']
const loginOf = (name: string) => `${name}2026`
const MEASURED_MS = 20_000

/** In cores: a window in a voice call of five, and a bare page that is connected to the same four computers. */
export async function groupOfFive() {
  const world = await openWorld()
  const folder = mkdtempSync(join(tmpdir(), 'talvek-bare-'))
  const shell = join(folder, 'bare.mjs')
  writeFileSync(shell, emptyShell('<title>bare</title>'))
  const window = await openWindow({ main: shell, userData: join(folder, 'data') })
  try {
    const bare = window.page
    const pages = await Promise.all(
      PEOPLE.map(async (name) => {
        const { page } = await world.openPerson(name)
        await register(page, { login: loginOf(name), password: `${name}-password`, name })
        return page
      }),
    )
    const [anna, ...others] = pages
    // The bare window goes through the same preparation, and the reload comes before `joinBare`,
    // whose page functions would not outlive it.
    for (const page of [bare, ...pages]) {
      await noteVoices(page)
      await page.reload()
    }
    await makeGroup(anna, 'Дача', PEOPLE.slice(1).map(loginOf))
    await anna.getByRole('button', { name: 'Начать аудиозвонок' }).click()
    await Promise.all(others.map((page) => page.getByRole('button', { name: 'Accept' }).click()))

    // The first person is missing from `others`, so the names are shifted by one: index 0 is
    // `PEOPLE[1]`, `boris`. Anna gets no bare line, which leaves both windows with the same four
    // partners.
    const others4 = Object.fromEntries(others.map((page, index) => [PEOPLE[index + 1], page]))
    await joinBare({ bare, ...others4 })
    for (const name of Object.keys(others4)) await bareOffer(bare, name)
    // The offers have been waiting in the four pages since they arrived; this lets them be
    // answered.
    await Promise.all(others.map(bareAccept))
    // Without this wait the cost of connecting would count into the measurement.
    await Promise.all([heardSince(anna, 4), heardSince(bare, 4)])
    // Measured side by side, so that other work of the machine weighs on both.
    const [measured, reference] = await Promise.all(
      [anna, bare].map((page: Page) => coresOf(page, MEASURED_MS)),
    )
    return { measured, reference }
  } finally {
    await window.kill()
    await world.close()
    // Last, because the window keeps its data in this folder while it runs.
    rmSync(folder, { recursive: true, force: true })
  }
}
