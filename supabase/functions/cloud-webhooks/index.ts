import { forService } from '../_platform/function.ts'
import { deliver } from '../_cloud/webhooks.ts'

/** Every few seconds: tells bots' programs again what they didn't take. */
export default forService(async ({ platform }) => {
  const due = await platform.query<{ bot: string }>('select cloud.due_webhooks() as bot')
  await Promise.all(due.map(({ bot }) => deliver(platform, bot)))
  return { bots: due.length }
})
