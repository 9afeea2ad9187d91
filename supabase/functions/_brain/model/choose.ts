import { createOpenAICompatible } from '@ai-sdk/openai-compatible'
import type { LanguageModel } from 'ai'
import { Refusal } from '../../_platform/function.ts'
import type { Platform } from '../../_platform/platform.ts'
import type { ModelStrategy } from '../rules/forms.ts'
import type { AgentModelRef } from '../rules/wire.ts'
import { say } from '../texts.ts'
import { openEndpoint } from './endpoint.ts'

export type ChosenModel = { model: LanguageModel; ref: AgentModelRef }

type Wish = {
  owner: string
  /** Named by the request itself. */
  connectionId?: string
  strategy: ModelStrategy | null
  /** What the work is, for people who chose a model for each kind. */
  taskTypes: string[]
  /** Of whoever reads that there is no model. */
  locale: string
}

/** Model ids of the service's own endpoint; the first is the usual one. */
export const operatorModels = ({ setting }: Pick<Platform, 'setting'>) =>
  setting('TALVEK_AI_URL')
    ? (setting('TALVEK_AI_MODELS') ?? '')
        .split(',')
        .map((id) => id.trim())
        .filter(Boolean)
    : []

/** The first that applies: the person's own endpoint, the model that was settled for the agent, the usual one. */
export async function chooseModel(platform: Platform, wish: Wish): Promise<ChosenModel> {
  const { strategy } = wish
  const ownId = wish.connectionId ?? (strategy?.mode === 'custom' ? strategy.providerConnectionId : undefined)
  if (ownId) {
    const own = await ownEndpoint(platform, wish.owner, ownId)
    if (own) return own
    if (wish.connectionId) throw new Refusal(400, 'Это подключение модели вам не принадлежит.')
  }
  const ids = operatorModels(platform)
  if (!ids.length) throw new Refusal(400, say('noModel', wish.locale))
  const wished =
    strategy?.mode === 'fixed'
      ? strategy.modelId
      : strategy?.mode === 'routing'
        ? strategy.routes.find(({ taskType }) => wish.taskTypes.includes(taskType))?.modelId
        : undefined
  return operatorModel(platform, wished && ids.includes(wished) ? wished : ids[0])
}

/** One of `operatorModels`. */
export function operatorModel({ setting }: Pick<Platform, 'setting'>, id: string): ChosenModel {
  const endpoint = createOpenAICompatible({
    name: 'endpoint',
    baseURL: setting('TALVEK_AI_URL')!,
    apiKey: setting('TALVEK_AI_KEY'),
  })
  return { model: endpoint(id), ref: { kind: 'llm', provider: 'ruvo', id } }
}

async function ownEndpoint(platform: Platform, owner: string, id: string): Promise<ChosenModel | undefined> {
  const [row] = await platform.query<{
    base_url: string
    model_id: string
    display_name: string
    sealed: string
  }>(
    `select base_url, model_id, display_name, sealed from private.ai_provider_connections
    where id::text = $1 and user_id = $2`,
    [id, owner],
  )
  if (!row) return undefined
  const apiKey = await platform.vault.open(row.sealed)
  return {
    model: openEndpoint(platform, { baseUrl: row.base_url, modelId: row.model_id, apiKey }),
    ref: { kind: 'llm', provider: row.display_name, id: row.model_id },
  }
}
