/*
 * Checks the model settings against a small in-memory service in place of the platform. Agent and
 * room calls share the same two functions, so the tests look at what is read, chosen and kept, not
 * at which of the two is called.
 */
import { expect, test } from 'vitest'
import { LLM_MODELS, type ModelStrategy, type ProviderConnection } from '../../data/index.ts'
import { createModelSettings } from './settings.ts'

/**
 * Its model differs from the store's default, which lets the first test see that the endpoint's
 * own model is saved.
 */
const home = { id: 'home', modelId: 'small' } as ProviderConnection

type Opened = { agentId?: string; kept?: ModelStrategy }

function openSettings({ agentId = 'writer', kept = { mode: 'auto' } }: Opened = {}) {
  // Tests change this object between calls: kept is what the server holds, and keeps set to false
  // makes it accept a save without storing it.
  const service = { kept, connections: [] as ProviderConnection[], keeps: true }
  const read = async () => service.kept
  const save = async (_: string, strategy: ModelStrategy) => {
    if (service.keeps) service.kept = strategy
  }
  const settings = createModelSettings({
    agentId,
    platform: {
      getModelCatalog: async () => ({
        providers: [],
        models: [...LLM_MODELS],
        updatedAt: '',
        source: 'backend',
      }),
      listProviderConnections: async () => service.connections,
      getAgentModelStrategy: read,
      getRoomBrainModelStrategy: read,
      saveAgentModelStrategy: save,
      saveRoomBrainModelStrategy: save,
    },
  })
  // State is the getter itself, so each call sees the store as it is then.
  return { settings, service, state: settings.store.getState }
}

test('an endpoint that one goes to add is chosen on the way back, and saved with its model', async () => {
  const { settings, service, state } = openSettings()
  await settings.read()
  settings.chooseMode('custom')
  // No endpoint exists yet, so the connection id is still empty and custom can't be saved.
  expect(settings.canSave()).toBe(false)
  service.connections = [home]
  // The second read must leave the mode at custom, although the service still holds auto, and pick
  // the only endpoint since none was chosen.
  await settings.read()
  await settings.save()
  expect(service.kept).toEqual({ mode: 'custom', providerConnectionId: 'home', modelId: 'small' })
  expect(state()).toMatchObject({ mode: 'custom', isSaved: true })
})

test('only what can be read back is saved', async () => {
  const { settings, service, state } = openSettings()
  await settings.read()
  // The save call still resolves, so only the reading afterwards can reveal that nothing was kept.
  service.keeps = false
  settings.chooseMode('dynamic')
  await expect(settings.save()).rejects.toThrow('Изменение не сохранено')
  expect(state()).toMatchObject({ isSaved: false, isBusy: false, mode: 'dynamic' })
})

test('what is chosen while a save runs is not saved yet', async () => {
  const { settings, service, state } = openSettings()
  await settings.read()
  // Not awaited on purpose: the strategy auto is taken before the first await, and the mode
  // changes while that save is under way.
  const saving = settings.save()
  settings.chooseMode('dynamic')
  await saving
  expect(state().isSaved).toBe(false)
  // The unsaved choice also has to survive a new read, while the service still holds auto.
  await settings.read()
  expect(state().mode).toBe('dynamic')
  expect(service.kept).toEqual({ mode: 'auto' })
})

test.each([
  ['writer', false, 'planning'],
  ['ruvo-core-024', true, 'multimodalVideo'],
])('%s is offered models for films: %s', async (agentId, makesFilms, firstTask) => {
  const { settings } = openSettings({ agentId, kept: { mode: 'fixed', modelId: 'gemini_omni_flash' } })
  await settings.read()
  // Comparing sets proves two things: the list isn't empty, and every model in it falls on the
  // same side.
  expect(new Set(settings.offered().map((model) => model.capabilities.includes('video')))).toEqual(
    new Set([makesFilms]),
  )
  // The kept model is one for films, so the writer can't save it as a fixed choice and the film
  // agent can.
  expect(settings.canSave()).toBe(makesFilms)
  expect(settings.routes[0].taskType).toBe(firstTask)
})
