/*
 * Runs the whole repository against a real local service, with a scripted model in place of a live
 * one. Several "computers" of the same person show that a setting travels through the service, and
 * a second person shows what others get to see. The service, both accounts and the room are made
 * once and shared, so the tests run in order and some of them count on earlier ones having removed
 * their drafts and connections. The last test has no service at all and checks what the local
 * document and the built-in catalogues answer.
 */
import { createClient } from '@supabase/supabase-js'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Service, startService } from '../../../dev/service/index.ts'
import { aiRoom } from '../../../dev/service/tests/aiRoom.ts'
import { connect, done, type Person, register, signIn } from '../../../dev/service/tests/person.ts'
import { startScriptedModel } from '../../../supabase/functions/_brain/testing/model.ts'
import { LLM_MODELS, MODEL_PROVIDERS, OFFICIAL_AGENT_TEMPLATES } from './catalogue/index.ts'
import type { AgentPermissions, ModelStrategy } from './records/index.ts'
import { projectFromRow, withProjectRelations } from './rows/index.ts'
import { createComputer, draftOf } from './testing/computer.ts'

/**
 * Has to be the id of a built-in template: a test below looks it up and uses the result without
 * checking for undefined.
 */
const WRITER = 'ruvo-core-021'

let service: Service
let model: Awaited<ReturnType<typeof startScriptedModel>>
let anna: Person
let boris: Person
let room: string
beforeAll(async () => {
  process.env['TALVEK_LOCAL_ADDRESSES'] = '1'
  // Whatever it is asked, the model answers with one call of the tool `ready`, so no test depends
  // on generated text.
  model = await startScriptedModel(() => ({ calls: [{ tool: 'ready', input: {} }] }))
  service = await startService()
  ;[anna, boris] = await Promise.all(['anna', 'boris'].map((name) => register(service, name)))
  const sealed = { encrypted_title: 'x', encrypted_title_nonce: 'x', encrypted_title_aad: 'x' }
  // Anna makes the room with Boris as a member; a later test reads the strategy of its Brain as
  // him.
  room = await done(anna.client.rpc('create_group', { member_ids: [boris.id], ...sealed }))
  await service.query('insert into public.ai_rooms (conversation_id) values ($1)', [room])
})
// The service is closed before the model whose address it was given.
afterAll(async () => {
  await service.close()
  await model.close()
})

test('the built-in catalogues are those of the service', async () => {
  const computer = createComputer(anna)
  expect(await computer.listRoomAgents()).toEqual(OFFICIAL_AGENT_TEMPLATES)
  const { source, providers, models } = await computer.getModelCatalog()
  expect(source).toBe('backend')
  expect(providers).toEqual(MODEL_PROVIDERS)
  // These two depend on the state of the service, so only their types are compared; every other
  // field of a model must equal the built-in catalogue exactly.
  const state = { available: expect.any(Boolean), availabilityStatus: expect.any(String) }
  expect(models).toEqual(LLM_MODELS.map((model) => ({ ...model, ...state })))
  const verify = (modelId: string) => computer.verifyModelCatalogAvailability(room, modelId)
  expect(await verify('gpt-5.5')).toEqual({ available: false, status: 'unavailable' }) // no endpoint is named here
  // A model outside the catalogue is an error, unlike a known one that can't be reached, which
  // gives a normal answer with `available: false`.
  await expect(verify('gpt-0')).rejects.toThrow('Такой модели нет.')
})

test('an agent of one’s own is published, used by others with another model, and deleted everywhere', async () => {
  // `computer` and `another` both belong to Anna, so what the second one knows has come through
  // the service and not from a local copy.
  const [computer, another, others] = [anna, anna, boris].map(createComputer)
  const endpoint = { displayName: 'Моя', baseUrl: model.url, modelId: 'own-model', apiKey: 'secret-key' }
  const connection = await computer.createProviderConnection(endpoint)
  expect(await another.listProviderConnections()).toEqual([connection])
  // The key sent above was `secret-key`; no part of the returned connection may carry it.
  expect(JSON.stringify(connection)).not.toContain('secret')

  const modelStrategy = {
    mode: 'custom',
    providerConnectionId: connection.id,
    modelId: 'own-model',
  } as const
  const draft = draftOf({ modelStrategy })
  // Saving accepts a draft that hasn't passed its test, but it doesn't become a template and can't
  // be published: the same draft with `testPassed: false` is refused two lines further on.
  await computer.saveAgentDraft({ ...draft, testPassed: false })
  expect(await another.getAgentTemplate(draft.id)).toBeUndefined()
  await expect(computer.publishAgentDraft({ ...draft, testPassed: false })).rejects.toThrow('INVALID')
  await computer.publishAgentDraft(draft)

  expect(await others.getAgentTemplate(draft.id)).toMatchObject({
    instructions: 'Делай письма короче.\n\nСначала готовый текст.\n\nНе меняет смысл.',
    requiredConnectionTypes: ['gmail'],
    modelStrategy: { mode: 'auto' },
    permissions: draft.permissions,
    templateKind: 'community',
  })
  // The strategy names a connection that belongs to Anna. Others therefore get `auto`, while she
  // keeps her custom model on each of her computers.
  expect(await others.getAgentModelStrategy(draft.id)).toEqual({ mode: 'auto' })
  expect(await another.getAgentModelStrategy(draft.id)).toEqual(modelStrategy)
  // An array is matched with its length, so this also says that Anna has exactly one draft. A
  // draft left behind by an earlier test would break it.
  expect(await another.listAgentDrafts()).toMatchObject([{ id: draft.id, status: 'published' }])
  expect(await computer.listAgentDrafts()).toMatchObject([{ id: draft.id, toolTypes: draft.toolTypes }])

  // Publishing again under the same id replaces what was published, and the new permissions show
  // on the other computer too.
  const permissions = { ...draft.permissions, write: 'blocked' } as const
  await computer.publishAgentDraft({ ...draft, name: 'Редактор', permissions })
  expect(await another.getAgentPermissions(draft.id)).toEqual(permissions)

  await computer.deleteProviderConnection(connection.id)
  // Without the connection only the provider check fails: the draft still names a model, so
  // `model` stays true.
  expect((await computer.validateAgentDraft(draft)).checks).toMatchObject({ model: true, provider: false })
  await another.deleteCustomAgent(draft.id)
  expect(await others.getAgentTemplate(draft.id)).toBeUndefined()
  expect(await computer.listAgentDrafts()).toEqual([])
  // The other computer has already deleted it, so a second deletion must pass quietly instead of
  // failing on an agent that is gone.
  await computer.deleteCustomAgent(draft.id) // a profile that was still open there
})

// An installation count is a number of people, not of places, and leaves out the author. Boris has
// the agent in a room and in a project and counts once; he stops counting only when it is gone
// from both.
test('the market and its author’s studio tell how many others have an agent', async () => {
  const [author, other] = [anna, boris].map(createComputer)
  const draft = draftOf({ id: crypto.randomUUID(), modelStrategy: { mode: 'auto' } })
  await author.publishAgentDraft(draft)
  const listing = (await other.listListings()).find(({ agentTemplateId }) => agentTemplateId === draft.id)!
  // The same number read from both sides: the listing as Boris sees it, then the author's
  // statistics. Each step below expects the two to agree.
  const told = async () => [
    (await other.getListing(listing.id))!.installsCount,
    (await author.getCreatorStats()).installs,
  ]
  const place = await aiRoom(service, boris, [])
  const room = { targetType: 'room', targetId: place.room, autonomy: 'approval' } as const
  const project = { targetType: 'project', targetId: place.project, autonomy: 'approval' } as const
  const own = { ...project, targetId: (await author.createProject('Своё')).id }

  // The author puts the agent into a project of their own, which must leave both counts at 0.
  await author.installListing(listing.id, own)
  expect(await told()).toEqual([0, 0])
  await other.installListing(listing.id, room)
  await other.installListing(listing.id, project)
  // The same target a second time: neither an error nor another installation to count.
  await other.installListing(listing.id, project)
  expect(await told()).toEqual([1, 1])
  // the number by which rooms and projects name it leads to the same place in the market
  const [installed] = await other.listInstalledListingsForTarget('project', place.project)
  expect(await other.getListing(installed.id)).toMatchObject({ id: listing.id, installsCount: 1 })
  // One of two places is gone, so the count stays at 1; removing the second brings it to 0.
  await other.uninstallListing(listing.id, room)
  expect(await told()).toEqual([1, 1])
  await other.uninstallListing(listing.id, project)
  expect(await told()).toEqual([0, 0])
  await author.deleteCustomAgent(draft.id)
})

// Permissions are checked twice over: as the repository returns them, and as the database decides
// when asked about a tool. The second shows that a blocked right is enforced by the service and
// not just displayed.
test('what an agent may do is set on one computer, known on the next, and the service holds it to that', async () => {
  const [computer, another] = [createComputer(anna), createComputer(anna)]
  const template = OFFICIAL_AGENT_TEMPLATES.find(({ id }) => id === WRITER)!
  expect(await computer.getAgentPermissions(WRITER)).toEqual(template.permissions)
  // Writes the installation row directly, with the instance that `upsertUserAgentInstance`
  // returns. It is an upsert because the test runs it twice for the same room and template.
  const install = async () =>
    done(
      anna.client
        .from('ai_room_agent_installations')
        .upsert({
          conversation_id: room,
          template_id: WRITER,
          instance_id: await computer.upsertUserAgentInstance(template, anna.id),
          installed_by: anna.id,
          autonomy_level: 'autonomous',
        })
        .select(),
    )
  // Asks the database function itself, past the repository, so no local copy can influence the
  // answer.
  const mayRead = async () => {
    const [{ word }] = await service.query("select private.tool_right($1, $2, 'web.read') as word", [
      room,
      WRITER,
    ])
    return word
  }
  await install()
  expect(await mayRead()).toBe('free')

  // Starts from the template's own permissions and blocks two of them. Blocking `read` is what
  // turns `web.read` from `free` to `refused`.
  const bounds: AgentPermissions = { ...template.permissions, read: 'blocked', payments: 'blocked' }
  await another.saveAgentPermissions(WRITER, bounds)
  expect(await mayRead()).toBe('refused')
  expect(await computer.getAgentPermissions(WRITER)).toEqual(bounds)
  // Installing again must not bring back the template's wider permissions.
  await install() // again, as when the room's team is changed
  expect(await mayRead()).toBe('refused')
  await expect(computer.saveAgentPermissions('nobody', bounds)).rejects.toThrow('agent_not_found')
})

const routing: ModelStrategy = {
  mode: 'routing',
  routes: [
    { taskType: 'code', modelId: 'gpt-5.5' },
    { taskType: 'text', modelId: 'claude-opus-5' },
  ],
}

// A strategy for an agent belongs to one person: Boris still gets `auto` after Anna's choice. A
// strategy for a room's Brain belongs to the room, so he reads the one she saved.
test('a chosen model is known on the next computer; what has none can’t be given one', async () => {
  const [computer, another] = [createComputer(anna), createComputer(anna)]
  await computer.saveAgentModelStrategy(WRITER, routing)
  expect(await another.getAgentModelStrategy(WRITER)).toEqual(routing)
  expect(await createComputer(boris).getAgentModelStrategy(WRITER)).toEqual({ mode: 'auto' })
  await expect(computer.saveAgentModelStrategy('nobody', routing)).rejects.toThrow(
    'agent_model_not_adjustable',
  )
  // A draft that was never published can be given a strategy as well; only an id that is known
  // nowhere is refused.
  const draft = draftOf({ id: 'unpublished' })
  await computer.saveAgentDraft(draft)
  await computer.saveAgentModelStrategy(draft.id, routing)
  expect(await computer.getAgentModelStrategy(draft.id)).toEqual(routing)
  await computer.saveRoomBrainModelStrategy(room, routing)
  expect(await createComputer(boris).getRoomBrainModelStrategy(room)).toEqual(routing)
})

test('a project shows what belongs to it', async () => {
  const projects = anna.client.from('ai_projects')
  const rows = await done(projects.insert({ name: 'Запуск' }).select())
  const link = { project_id: rows[0].id, conversation_id: room, task: '', category: 'other' }
  await done(
    anna.client
      .from('ai_project_rooms')
      .insert({ ...link, autonomy_level: 'approval' })
      .select(),
  )
  const project = projectFromRow(rows[0])!
  expect(await withProjectRelations(anna.client, [project])).toMatchObject([
    { name: 'Запуск', roomIds: [room], agentIds: [], connectionIds: [], browserSessionIds: [] },
  ])
  // A client whose address has nobody to answer. A failed read of the relations must reject, since
  // empty lists would look like a project with nothing in it.
  const nobody = createClient('http://127.0.0.1:1', 'x', { auth: { persistSession: false } })
  // `rest` is hidden by the client's types, hence `Reflect.get`. Retries are turned off so that
  // the failure comes at once.
  Object.assign(Reflect.get(nobody, 'rest') as object, { retry: false })
  await expect(withProjectRelations(nobody, [project])).rejects.toThrow()
})

// The service does the work but its answer is lost on the way. The person then tries again, and
// the second try must find what the first one did instead of doing it twice.
test('what was cut off is done once: a project made and deleted, a model connected', async () => {
  let isCutOff = false
  // The request is sent first and the error thrown afterwards, so the change has already happened
  // when the computer sees a failure. Requests with the method GET still come through.
  const line: typeof fetch = async (...asked) => {
    const answer = await fetch(...asked)
    if (isCutOff && asked[1]?.method !== 'GET') throw new TypeError('fetch failed')
    return answer
  }
  const client = connect(service, line)
  // Signing in comes before the cut, which would otherwise break its request too.
  await signIn(client, 'anna')
  isCutOff = true
  const computer = createComputer({ ...anna, client })
  await expect(computer.createProject('Дача')).rejects.toThrow()
  isCutOff = false
  // The same computer and the same name as in the failed try. Exactly one project called "Дача"
  // may exist afterwards, with the id returned here.
  const { id } = await computer.createProject('Дача')
  const made = (await computer.listProjects()).filter(({ name }) => name === 'Дача')
  expect(made.map((project) => project.id)).toEqual([id])

  const endpoint = { displayName: 'Дачная', baseUrl: model.url, modelId: 'own-model', apiKey: 'key' }
  isCutOff = true
  await expect(computer.createProviderConnection(endpoint)).rejects.toThrow()
  await expect(computer.deleteProject(id)).rejects.toThrow()
  isCutOff = false
  const connection = await computer.createProviderConnection(endpoint)
  // The project is already gone from the service since the try that was cut off; deleting it again
  // must still succeed.
  await computer.deleteProject(id)
  const connected = await computer.listProviderConnections()
  expect(connected.filter(({ displayName }) => displayName === 'Дачная')).toEqual([connection])
})

// With `null` for a person there is no service. Drafts, publication and strategies then work
// locally, while provider connections reject with "not configured", not with an empty list that
// could pass for an answer.
test('without a service a computer keeps drafts and settings, and connects nothing', async () => {
  const computer = createComputer(null)
  const draft = draftOf({ priceType: 'subscription', priceAmount: 5 })
  await computer.publishAgentDraft(draft)
  expect(await computer.getAgentDraft(draft.id)).toMatchObject({ status: 'published', readyToUse: true })
  await computer.saveRoomBrainModelStrategy('room', routing)
  expect(await computer.getRoomBrainModelStrategy('room')).toEqual(routing)
  // A room without a saved strategy gets `auto`, so the one saved above is kept under its own
  // room.
  expect(await computer.getRoomBrainModelStrategy('another')).toEqual({ mode: 'auto' })
  expect(await computer.getAgentTemplate('nobody')).toBeUndefined()
  expect(await computer.getModelCatalog()).toMatchObject({ source: 'fallback', models: LLM_MODELS })
  await expect(computer.listProviderConnections()).rejects.toThrow('not configured')
  await expect(computer.deleteCustomAgent('nobody')).rejects.toThrow('was not found')
  await computer.deleteCustomAgent(draft.id)
  expect(await computer.listAgentDrafts()).toEqual([])
})
