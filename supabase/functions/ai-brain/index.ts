import { forService } from '../_platform/function.ts'
import { work } from '../_brain/work.ts'

/** Called by the clock when tasks are due: after a pause, by schedule, or because whoever worked on them died. */
export default forService(async ({ platform }) => {
  await work(platform)
  return {}
})
