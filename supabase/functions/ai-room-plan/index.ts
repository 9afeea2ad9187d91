/*
 * Plans a room from a described task, within an hourly limit for each caller.
 */
import { planRoom } from '../_brain/planner.ts'
import { countAttempt } from '../_platform/attempts.ts'
import { forCallers, Refusal, text } from '../_platform/function.ts'

const TASK_CHARACTERS = 8000
const PLANS_AN_HOUR = 30

export default forCallers(async ({ body, caller, platform }) => {
  const task = text(body, 'task').trim()
  if (!task || task.length > TASK_CHARACTERS) throw new Refusal(400, 'Опишите задачу комнаты.')
  // Counted after the task was checked, so an empty or overlong one uses up no attempt, and before
  // the planning, so that a failed plan does.
  await countAttempt(
    platform,
    { [`ai-plan:${caller.id}`]: PLANS_AN_HOUR },
    { within: '1 hour', refusal: 'Слишком много комнат за час. Продолжите немного позже.' },
  )
  return planRoom(platform, { me: caller.id, task, categoryHint: text(body, 'categoryHint') })
})
