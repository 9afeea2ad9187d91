/*
 * Holds the rules of the form for a new provider connection, apart from any component: its empty
 * state, when it may be saved, what is sent, and how an error is explained.
 */
import type { NewProviderConnection } from '../../data/index.ts'

/**
 * Measured without the blanks around the key, though the key is sent with them.
 */
const SHORTEST_KEY = 8

export const emptyForm: NewProviderConnection = {
  displayName: '',
  baseUrl: 'https://api.openai.com/v1',
  modelId: '',
  apiKey: '',
}

export const canSaveProvider = ({ displayName, baseUrl, modelId, apiKey }: NewProviderConnection) =>
  !!displayName.trim() &&
  /^https:\/\//i.test(baseUrl.trim()) &&
  !!modelId.trim() &&
  apiKey.trim().length >= SHORTEST_KEY

/** The key goes exactly as it was typed. */
export const trimmed = (form: NewProviderConnection): NewProviderConnection => ({
  displayName: form.displayName.trim(),
  baseUrl: form.baseUrl.trim(),
  modelId: form.modelId.trim(),
  apiKey: form.apiKey,
})

/**
 * Looked for inside the message, the first hit winning. PROVIDER_REJECTED_ is a beginning only, so
 * PROVIDER_REJECTED_401 and other endings all give 'rejected'.
 */
const reasons = [
  ['PROVIDER_MODEL_NOT_FOUND', 'modelNotFound'],
  ['PROVIDER_REJECTED_', 'rejected'],
  ['PROVIDER_URL_PRIVATE', 'privateUrl'],
  ['PROVIDER_URL_INVALID', 'invalidUrl'],
] as const

/** Names the text that says why the service didn't take an endpoint. */
export const providerErrorKey = (error: unknown) =>
  reasons.find(([code]) => error instanceof Error && error.message.includes(code))?.[1] ?? 'generic'
