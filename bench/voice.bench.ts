/*
 * Measures how much later a voice message sounds in the app than the same file in a bare audio
 * element. It records two messages through the interface, then has the page play them by turns,
 * each time first with the app's button and then bare. The bench reports the difference of the
 * medians: 130 ms against 95 would be 35 of the 50 allowed.
 */
import { hold, openTalk, voices } from '../e2e/talk.ts'
import { openWorld } from '../e2e/world.ts'
import { median, type Bench } from './bench.ts'

const TIMES = 20

const pressToSound: Bench = {
  name: 'voice message, press to first sound',
  limit: 'recorded and in the cache: at most 50 ms more than a bare <audio> with the same file',
  async run() {
    const world = await openWorld()
    try {
      const [{ page }] = await openTalk(world)
      for (const nth of [0, 1]) {
        await hold(page)
        await page.waitForTimeout(2000)
        await page.mouse.up()
        await voices(page).nth(nth).getByLabel('Отправлено').waitFor()
      }
      const { app, bare } = await page.evaluate(listenByTurns, TIMES)
      return { measured: median(app) - median(bare), reference: 50, unit: 'ms more', atMost: 1 }
    } finally {
      await world.close()
    }
  },
}

export default [pressToSound]

/** Runs in the page. Two messages by turns, so that each has to be opened anew. */
async function listenByTurns(times: number) {
  // page.evaluate sends only this function's source, so it can use nothing from the module around
  // it. The original play is kept for the bare player, which thereby bypasses the hook.
  const { play } = HTMLMediaElement.prototype
  let began = (_player: HTMLMediaElement) => {}
  HTMLMediaElement.prototype.play = function () {
    began(this)
    return play.call(this)
  }
  const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
  async function sounds(player: HTMLMediaElement) {
    // currentTime stays 0 until playback really moves, which is later than the call to play.
    while (!player.currentTime) await pause(0)
    return performance.now()
  }

  const [first, second] = [...document.querySelectorAll('article')].map((row) =>
    row.querySelector<HTMLButtonElement>('[data-control]')!,
  )
  const found = { app: [] as number[], bare: [] as number[] }
  for (let turn = 0; turn < times; turn++) {
    const button = turn % 2 ? first : second
    // The executor runs at once, so began is in place before the click below can call play.
    const player = new Promise<HTMLMediaElement>((resolve) => (began = resolve))
    let start = performance.now()
    button.click()
    found.app.push((await sounds(await player)) - start)
    const { currentSrc } = await player
    button.click()
    await pause(100)

    start = performance.now()
    const bare = new Audio(currentSrc)
    void play.call(bare)
    found.bare.push((await sounds(bare)) - start)
    bare.pause()
    await pause(100)
  }
  return found
}
