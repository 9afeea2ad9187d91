/*
 * Manages people's own model endpoints through service functions and checks the shape of what
 * comes back. Listing is lenient and skips entries it cannot read, while creating and verifying
 * throw, because there the caller waits for one definite answer. Nothing is kept here between
 * calls.
 */
import type { AiDataFoundation } from '../foundation/index.ts'
import type { ModelAvailability, NewProviderConnection, ProviderConnection } from '../records/index.ts'
import { isText, oneOf, rowOf } from '../rows/index.ts'

/**
 * The type is gone at run time, so its values are listed again to check a reply against.
 */
const AVAILABILITY: readonly ModelAvailability[] = ['pending', 'checking', 'verified', 'unavailable']

/** Model endpoints of people's own. A key goes to the service once, and is never seen again. */
export function createProviders({ askFunction, timestamp }: AiDataFoundation) {
  // A connection needs all four texts. Its status is not read from the row but set to 'connected',
  // and a missing time becomes the present one.
  function connectionFromRow(row: unknown): ProviderConnection[] {
    const { id, display_name, base_url, model_id, created_at, updated_at } = rowOf(row) ?? {}
    if (!isText(id) || !isText(display_name) || !isText(base_url) || !isText(model_id)) return []
    return [
      {
        id,
        displayName: display_name,
        baseUrl: base_url,
        modelId: model_id,
        status: 'connected',
        createdAt: isText(created_at) ? created_at : timestamp(),
        updatedAt: isText(updated_at) ? updated_at : timestamp(),
      },
    ]
  }

  // `more` is spread last, so an `action` inside it would replace the one asked for.
  const manage = (action: 'list' | 'connect' | 'disconnect', more: object = {}) =>
    askFunction('ai-provider-manage', { action, ...more })

  return {
    async listProviderConnections(): Promise<ProviderConnection[]> {
      const { connections } = await manage('list')
      return Array.isArray(connections) ? connections.flatMap(connectionFromRow) : []
    },

    /** The service tries the endpoint before it keeps it; its refusals are codes such as "PROVIDER_URL_PRIVATE". */
    async createProviderConnection(wanted: NewProviderConnection): Promise<ProviderConnection> {
      // Picks the four fields by name, so anything else on the object stays out of the request.
      const { displayName, baseUrl, modelId, apiKey } = wanted
      const { connection } = await manage('connect', { displayName, baseUrl, modelId, apiKey })
      // A missing or incomplete connection gives an empty array, hence `made` is undefined and the
      // call throws.
      const [made] = connectionFromRow(connection)
      if (!made) throw new Error('Invalid provider connection response')
      return made
    },

    async deleteProviderConnection(connectionId: string): Promise<void> {
      await manage('disconnect', { connectionId })
    },

    /** Whether the service can call a model now. */
    async verifyModelCatalogAvailability(conversationId: string, modelId: string) {
      const reply = await askFunction('ai-model-verify', { conversationId, modelId })
      const { available } = reply
      const status = oneOf(reply['status'], AVAILABILITY)
      // The reply must name the model that was asked about, so an answer for another one is not
      // taken for this one. `available: false` is a valid answer and is returned, not thrown.
      if (reply['modelId'] !== modelId || !status || typeof available !== 'boolean')
        throw new Error('Invalid model verification response')
      return { available, status }
    },
  }
}
