import { forCallers, Refusal, text } from '../_platform/function.ts'
import { listImages, readImage } from '../_brain/images.ts'
import { inspect, listTasks, poll, speakTo, start } from '../_brain/runs.ts'
import type { AiRunDecision, AiRunRequest, AiRunResult } from '../_brain/rules/wire.ts'

type Run = Parameters<typeof start>[0]

const decisions: Record<AiRunDecision, (run: Run) => Promise<AiRunResult>> = {
  poll,
  inspect,
  inspect_tasks: listTasks,
  command: speakTo,
  answer_question: speakTo,
  confirm_plan: speakTo,
  approve_action: speakTo,
  reject: speakTo,
  inspect_image_results: listImages,
  read_image_result: readImage,
}

/** Everything that a page asks of the agents of a room. */
export default forCallers(async ({ body, caller, platform }) => {
  const room = text(body, 'conversationId')
  const [member] = await platform.query(
    `select from public.ai_rooms r join public.conversation_members m using (conversation_id)
    where r.conversation_id::text = $1 and m.user_id = $2 and m.left_at is null`,
    [room, caller.id],
  )
  if (!member) throw new Refusal(400, 'Вас нет в этой комнате.')
  const asked = body as AiRunRequest
  const { runtimeDecision: decision } = asked
  if (decision !== undefined && !Object.hasOwn(decisions, decision))
    throw new Refusal(400, 'Запрос неполный.')
  return (decision ? decisions[decision] : start)({ asked, me: caller.id, platform })
})
