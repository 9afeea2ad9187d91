/*
 * Claims tasks from the store and moves each one forward until it ends, has to wait or the time is
 * up. `step` turns a task into its next state, most errors included, and the store saves that
 * state before another step begins. Both loops share `end`, which limits when a step may begin,
 * not how long it runs. Once `platform.ending` has fired, errors are thrown on, so a shutdown
 * isn't counted as a task's failure.
 */
import type { Platform } from '../_platform/platform.ts'
import { ModelFailure } from './model/think.ts'
import { readRoom } from './room.ts'
import { isWorking } from './rules/statuses.ts'
import { Refusal } from '../_platform/function.ts'
import { readAgreed, readRights } from './task/rights.ts'
import { beginScheduled } from './task/scheduled.ts'
import { advance, finish, type Next, speakerIdOf } from './task/steps.ts'
import { createStore } from './task/store.ts'
import { personOf, type Task } from './task/task.ts'
import { say } from './texts.ts'

/** A hosted function lives 150 s, and one step may take 100. */
const LAST_BEGINNING_MS = 40_000
const MOST_FAILURES = 6
const FIRST_PAUSE_MS = 5_000
const LONGEST_PAUSE_MS = 300_000

/** Takes up what is due, or one task alone, and goes on while there is time. */
export async function work(platform: Platform, wanted?: string) {
  const store = createStore(platform)
  // A step begun just before 40 s that takes 100 s ends at about 140 s, within the 150.
  const end = Date.now() + LAST_BEGINNING_MS
  while (Date.now() < end && !platform.ending.aborted) {
    const task = await store.claim(wanted)
    if (!task) return
    await goOnWith(task).catch((error: unknown) => {
      platform.ending.throwIfAborted()
      // its lease ends by itself; those behind it must not wait for that
      console.error(error instanceof Error ? error.stack : error)
    })
    if (wanted) return
  }

  async function goOnWith(claimed: Task) {
    let task: Task | undefined = claimed
    while (task) {
      const next: Next = await step(platform, task)
      // A pause has dueMs null and a retry has a wait above 0, so both stop here and leave the
      // task to a later claim.
      const goesOn: boolean = isWorking(next.status) && next.dueMs === 0 && Date.now() < end
      const saved: Task | undefined = await store.save(task, next, goesOn)
      // The next step works on what save returned, not on the old task; when it returns nothing,
      // the loop ends.
      task = goesOn ? saved : undefined
    }
  }
}

async function step(platform: Platform, task: Task): Promise<Next> {
  const { card } = task
  if (task.isLost) return finish(task, 'failed', say('lost', card.locale))
  try {
    const room = await readRoom(platform, task.conversation_id, personOf(task))
    if (task.run_id && !task.log.asked.prompt) await beginScheduled(platform, task)
    const [rights, agreed] = await Promise.all([
      // one that has left may do nothing more, whatever the Brain may do in its place
      readRights(platform, room.id, speakerIdOf(task)),
      readAgreed(platform, task.run_id),
    ])
    const next = await advance(task, { room, rights, agreed, platform, signal: platform.ending })
    // Cleared by each step that gets through, so only failures in a row add up to MOST_FAILURES.
    task.failures = 0
    // The budget is compared after the step, so the step that exceeds it has already been paid
    // for. Only a task still working is paused; a finished one keeps its result. Cost equal to the
    // budget goes on.
    return isWorking(next.status) && task.cost_eur > task.budget_eur
      ? { status: 'paused', dueMs: null }
      : next
  } catch (error) {
    platform.ending.throwIfAborted()
    // The order decides: a Refusal ends the task at once with its own message, and so does a
    // ModelFailure without `later`, with a general one. Everything else is counted and tried
    // again.
    if (error instanceof Refusal) return finish(task, 'failed', error.message)
    if (!(error instanceof ModelFailure)) console.error(error instanceof Error ? error.stack : error)
    else if (!error.later) return finish(task, 'failed', say('rejected', card.locale))
    task.failures += 1
    if (task.failures >= MOST_FAILURES) return finish(task, 'failed', say('silent', card.locale))
    const asked = error instanceof ModelFailure ? error.afterMs : undefined
    card.activity = { ...card.activity, phase: 'retrying' }
    // Without a pause named by the model failure, the waits double: 5, 10, 20, 40 and 80 s after
    // failures one to five. The sixth has already ended the task above.
    return {
      status: 'waiting_retry',
      dueMs: asked ?? Math.min(FIRST_PAUSE_MS * 2 ** (task.failures - 1), LONGEST_PAUSE_MS),
    }
  }
}
