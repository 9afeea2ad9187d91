/*
 * Tries a person's endpoint and turns a failure into one refusal code. A private address comes
 * before any status, 404 means the model, and other statuses are passed on: 401 gives
 * "PROVIDER_REJECTED_401".
 */
import { type Endpoint, openEndpoint } from '../_brain/model/endpoint.ts'
import { ModelFailure } from '../_brain/model/think.ts'
import { tryModel } from '../_brain/model/trial.ts'
import { Refusal } from '../_platform/function.ts'
import type { Platform } from '../_platform/platform.ts'

/** Refuses in codes that the page has sentences for. */
export async function tryEndpoint(platform: Platform, endpoint: Endpoint): Promise<void> {
  const ref = { kind: 'llm' as const, provider: 'own', id: endpoint.modelId }
  try {
    await tryModel(platform, { model: openEndpoint(platform, endpoint), ref })
  } catch (error) {
    // Other errors than `ModelFailure` leave both undefined and end as "PROVIDER_REJECTED_SILENT".
    const { status, isPrivate } = error instanceof ModelFailure ? error : {}
    throw new Refusal(
      400,
      isPrivate
        ? 'PROVIDER_URL_PRIVATE'
        : status === 404
          ? 'PROVIDER_MODEL_NOT_FOUND'
          : `PROVIDER_REJECTED_${status ?? 'SILENT'}`,
    )
  }
}
