/*
 * Turns what a run returned into what the chat can take. For text it decides whether the page has
 * to post at all, then joins the answer with its sources and names the agent; for a picture it
 * builds an attachment from inline data or from an address.
 */
import { BRAIN } from '../../../../supabase/functions/_brain/rules/brain.ts'
import type {
  AiRunResult,
  BrowserAction,
  BrainImageResult,
  MessageAgent,
} from '../../../../supabase/functions/_brain/rules/wire.ts'
import type { Attachment } from '../../../messaging/index.ts'

/** The answer of a task, as it is to stand in the chat. */
export type BrainTextResult = {
  taskId: string
  text: string
  agent: MessageAgent
  /** A form that the agent would fill in: whoever reads the answer may let it. */
  browserAction?: BrowserAction
}

/** Null: there is nothing that a page has to post. */
export function brainTextResult(result: AiRunResult): BrainTextResult | null {
  const { textDelivery, runtime, finalAnswer, image, video, videos, agents, sources, model } = result
  const { browserAction, terminalAction, databaseAction, developerAction, socialAction } = result
  const isOver = !!runtime && ['completed', 'partial', 'failed'].includes(runtime.status)
  const hasMedia = !!(image || video || videos?.length)
  // With a picture or video the text is posted only if the service expressly says "pending" or
  // "delivered"; without media, anything but "legacy" will do. Results with an action that waits
  // for a decision are left out, but a `browserAction` goes along with the text.
  const isPosted =
    textDelivery !== 'legacy' &&
    runtime?.version === '3' &&
    !!runtime.taskId &&
    isOver &&
    !!finalAnswer.trim() &&
    !(terminalAction || databaseAction || developerAction || socialAction) &&
    (!hasMedia || textDelivery === 'pending' || textDelivery === 'delivered')
  if (!isPosted) return null
  const lines = (sources ?? []).map(({ title, url }) => `${title} — ${url}`)
  // The first agent signs the answer, or the Brain if there is none; the model of the whole run
  // replaces the agent's own.
  const agent = agents[0]?.agent ?? { ...BRAIN, role: 'Assistant' }
  return {
    taskId: runtime.taskId,
    text: [finalAnswer.trim(), lines.join('\n')].filter(Boolean).join('\n\n'),
    agent: model ? { ...agent, model } : agent,
    ...(browserAction && { browserAction }),
  }
}

const invalid = () => new Error('brain_image_file_invalid')

export async function generatedImageAttachment({
  data,
  url,
  mimeType,
  width,
  height,
  caption,
}: BrainImageResult): Promise<Attachment> {
  const about = { id: crypto.randomUUID(), kind: 'image' as const, mimeType, width, height, caption }
  // Only an absent `data` leads to the address, and such an attachment has no size. Empty data
  // goes on and is refused below.
  if (data === undefined) {
    if (!url) throw invalid()
    return { ...about, localUri: url }
  }
  const localUri = `data:${mimeType};base64,${data}`
  // Fetching the data URL decodes it, which gives the real size in bytes. Base64 that can't be
  // decoded gives 0, and is refused just like an empty picture.
  const size = await fetch(localUri).then(
    async (response) => (await response.arrayBuffer()).byteLength,
    () => 0,
  )
  if (!size) throw invalid()
  return { ...about, localUri, size }
}
