// What is sealed for a text that an AI agent wrote, and the checks on what a peer claims about one.
import type { AgentModelRef, BrowserAction, MessageAgent } from '../types.ts'
import { isRecord } from './record.ts'

export type AgentText = {
  text: string
  agent: MessageAgent
  activity?: 'thinking'
  browserAction?: BrowserAction
}

const MODEL_KINDS = ['llm', 'image', 'video', 'tool'] as const

export function writeAgentText({ text, agent, activity, browserAction }: AgentText): string {
  // JSON.stringify leaves out keys that are undefined, so a text without activity or browserAction
  // carries no trace of them.
  return JSON.stringify({ type: 'ai_agent', text, agent, activity, browserAction })
}

export function parseAgentText(payload: unknown): AgentText | null {
  if (!isRecord(payload)) return null
  const { type, text, agent, activity, browserAction } = payload
  // Only these three decide whether the record is an agent's text; null lets parsePayload go on to
  // plain text. A bad activity or browserAction is dropped alone, and the words stay.
  if (type !== 'ai_agent' || typeof text !== 'string' || !isAgent(agent)) return null
  return {
    text,
    agent: normalizeMessageAgent(agent),
    activity: activity === 'thinking' ? activity : undefined,
    browserAction: parseBrowserAction(browserAction),
  }
}

/** What an agent said, as one line: without the marks that give it its form. */
export function agentPreview({ name }: Pick<MessageAgent, 'name'>, text: string): string {
  // Removes each fence line together with its language tag, and every pair of asterisks:
  // "```sh\n12 ГБ\n```" becomes "12 ГБ" after the trim.
  const plain = text.replace(/^\s*```.*|\*\*/gm, '').trim()
  return plain.startsWith(`${name}: `) ? plain : `${name}: ${plain}` // who is at work says so itself
}

export function isAgent(value: unknown): value is MessageAgent {
  // Checks types only, so empty strings pass. The model is not looked at here, which is why
  // parsers must still run normalizeMessageAgent on what passes.
  return isRecord(value) && ['id', 'name', 'role', 'emoji'].every((name) => typeof value[name] === 'string')
}

export function normalizeMessageAgent({ id, name, role, emoji, model }: MessageAgent): MessageAgent {
  // Building a new object drops unknown fields. A model that fails its check leaves no key at all,
  // while the agent itself is kept.
  const agent = { id, name, role, emoji }
  const checked = parseModel(model)
  return checked ? { ...agent, model: checked } : agent
}

function parseModel(value: unknown): AgentModelRef | undefined {
  if (!isRecord(value)) return undefined
  const { provider, id } = value
  const kind = MODEL_KINDS.find((known) => known === value.kind)
  if (!kind || typeof provider !== 'string' || typeof id !== 'string') return undefined
  // Trimming comes before cutting, so leading blanks do not use up the 80 or 160 characters. A
  // provider of " " becomes empty, and the next line then drops the model.
  const model = { provider: provider.trim().slice(0, 80), id: id.trim().slice(0, 160) }
  return model.provider && model.id ? { kind, ...model } : undefined
}

/** One malformed field drops the whole action: half a form must never be submitted. */
function parseBrowserAction(value: unknown): BrowserAction | undefined {
  if (!isRecord(value)) return undefined
  const { kind, provider, siteUrl, siteTitle, fields, missingFields } = value
  if (kind !== 'utility_submission' || typeof provider !== 'string' || typeof siteTitle !== 'string')
    return undefined
  // The scheme may be written in either case, but http: and relative addresses lose the whole
  // action.
  if (typeof siteUrl !== 'string' || !/^https:\/\//i.test(siteUrl)) return undefined
  if (!Array.isArray(fields) || !Array.isArray(missingFields)) return undefined
  // Stricter than missingFields, where entries that are not strings are merely filtered out.
  if (!fields.every(isField)) return undefined
  return {
    kind,
    provider,
    siteUrl,
    siteTitle,
    fields: fields.map(({ key, label, value, sensitive }) => ({ key, label, value, sensitive })),
    missingFields: missingFields.filter((name): name is string => typeof name === 'string'),
  }
}

function isField(value: unknown): value is BrowserAction['fields'][number] {
  const texts = isRecord(value) && ['key', 'label', 'value'].every((name) => typeof value[name] === 'string')
  return texts && typeof value.sensitive === 'boolean'
}
