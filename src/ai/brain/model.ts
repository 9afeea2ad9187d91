/*
 * Names the model behind a reply. A complete model entry wins; otherwise the provider and the
 * mode, or the action that the reply carries, decide.
 */
import type { AgentModelRef, AiRunResult } from '../../../supabase/functions/_brain/rules/wire.ts'

const KINDS: readonly unknown[] = ['llm', 'image', 'video', 'tool']
const VIDEO_MODES: readonly unknown[] = ['video', 'video_pending', 'video_batch', 'video_batch_pending']
const PROVIDER = 'ruvo'

const text = (value: unknown) => (typeof value === 'string' ? value.trim() : '')

/** Which model answered: the reply's own word, or what the reply gives away of it. */
export function modelOf(reply: AiRunResult): AgentModelRef {
  const { model, mode } = reply
  // Trimmed before it is measured, so a name of spaces counts as missing and sends the reply to
  // the fallback.
  const own = [text(model?.provider).slice(0, 80), text(model?.id).slice(0, 160)]
  if (model && KINDS.includes(model.kind) && own.every(Boolean)) {
    return { kind: model.kind, provider: own[0], id: own[1] }
  }
  const provider = text(reply.provider).slice(0, 80) || PROVIDER
  // A missing provider lands here too: a reply with just a databaseAction becomes tool, ruvo,
  // database.
  if (provider.toLowerCase() === PROVIDER) return { kind: 'tool', provider: PROVIDER, id: toolOf(reply) }
  // Pending films count as video already; an unknown mode is taken for llm.
  const kind = mode === 'image' ? 'image' : VIDEO_MODES.includes(mode) ? 'video' : 'llm'
  return { kind, provider, id: provider }
}

function toolOf({
  developerAction,
  socialAction,
  databaseAction,
  terminalAction,
  browserAction,
}: AiRunResult) {
  if (developerAction) return 'developer'
  if (socialAction) return socialAction.kind === 'delete_content' ? 'social-deleter' : 'social-publisher'
  if (databaseAction) return 'database'
  if (terminalAction) return 'ssh'
  return browserAction ? 'browser' : 'runtime'
}
