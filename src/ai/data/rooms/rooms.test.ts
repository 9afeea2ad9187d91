/*
 * Runs the room and project data layer against a service started once for these tests, with two
 * registered people, and checks what is stored as well as what is returned. A "computer" is a
 * repository made for a person; two of them for the same person show whether a change travels
 * through the service. The tests share the service and its people, so those that need a stored
 * room make one with `makeRoom`. Two tests replace `fetch` to lose answers or watch requests under
 * way. The last two need no service: one keeps its data locally, the other calls the plan builder
 * directly.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Service, startService } from '../../../../dev/service/index.ts'
import { connect, done, type Person, register } from '../../../../dev/service/tests/person.ts'
import { createTestAppState } from '../../../service/testing/appState.ts'
import { createMemoryStore } from '../../../service/testing/stores.ts'
import type { AiRoomSettings } from '../records/index.ts'
import { createAiPlatformRepository } from '../repository.ts'
import { createComputer } from '../testing/computer.ts'
import { buildRoomBrainPlan } from './plan.ts'

/**
 * Template ids of agents. Their listings are addressed as `ruvo-` followed by this id, hence the
 * doubled prefix in ids such as `ruvo-ruvo-core-001` further down.
 */
const [WRITER, EDITOR] = ['ruvo-core-021', 'ruvo-core-026']

let service: Service
let anna: Person
let boris: Person
beforeAll(async () => {
  service = await startService()
  ;[anna, boris] = await Promise.all(['anna', 'boris'].map((name) => register(service, name)))
})
afterAll(() => service.close())

/**
 * Anna creates the group with Boris as a member, then marks the chat as an AI room. The room has
 * no project, agents or plan until a test saves some, and Boris is in it with fewer rights than
 * Anna.
 */
async function makeRoom() {
  // No test reads the title back, so filler text is enough here.
  const sealed = { encrypted_title: 'x', encrypted_title_nonce: 'x', encrypted_title_aad: 'x' }
  const id = await done(anna.client.rpc('create_group', { member_ids: [boris.id], ...sealed }))
  await done(anna.client.from('ai_rooms').insert({ conversation_id: id }).select('conversation_id'))
  return id as string
}
/**
 * Valid settings with two agents, no project and the most careful autonomy. `more` is spread last,
 * so a test overrides just the fields it is about.
 */
const settings = (roomId: string, more: Partial<AiRoomSettings> = {}): AiRoomSettings => ({
  roomId,
  task: 'Вести блог',
  category: 'content',
  agentTemplateIds: [WRITER, EDITOR],
  connectionTypes: [],
  autonomy: 'advice',
  createdAt: new Date().toISOString(),
  ...more,
})

test('a room is saved whole, read on another computer, and moved to another project with its plan', async () => {
  const [computer, another] = [anna, anna].map(createComputer)
  const roomId = await makeRoom()
  // The spaces around the first name are deliberate: it is expected back as 'Блог' at the end of
  // the test.
  const [first, second] = [await computer.createProject(' Блог '), await computer.createProject('Газета')]
  await computer.saveRoom(settings(roomId, { projectId: first.id }))

  // The other computer has no order of its own for the agents, and the service is asked for them
  // without one, so only their presence is checked.
  expect(await another.getRoom(roomId)).toMatchObject({
    projectId: first.id,
    task: 'Вести блог',
    category: 'content',
    autonomy: 'advice',
    agentTemplateIds: expect.arrayContaining([WRITER, EDITOR]),
  })
  const { available, workflow } = await another.getRoomBrainOverview(roomId)
  expect(available).toBe(true)
  // One step for each agent in the order they were chosen, then the closing step, which belongs to
  // no agent.
  expect(workflow?.steps.map(({ agentTemplateId }) => agentTemplateId)).toEqual([WRITER, EDITOR, undefined])

  // The computer that did not save the room moves it, and the one that did must then see the new
  // project.
  await another.assignRoomToProject(roomId, second.id)
  const { workspace, project, installed } = await computer.getRoomOverview(roomId)
  expect(workspace?.projectId).toBe(second.id)
  expect(project?.name).toBe('Газета')
  expect(installed).toHaveLength(2)
  // A move changes the project link and the grants but does not save the plan again, so its
  // version has to stay the same.
  expect((await computer.getRoomBrainOverview(roomId)).workflow?.version).toBe(workflow?.version)
  expect(await computer.getProject(first.id)).toMatchObject({ name: 'Блог', roomIds: [] })

  // The project goes, the room stays: `getRoom` takes `projectId` from the service's link alone,
  // so the field disappears once the link is gone.
  await computer.deleteProject(second.id)
  expect((await another.getRoom(roomId))?.projectId).toBeUndefined()
})

test('a room that joins a project uses what its plan needs, the servers and the databases, and nothing of the last one', async () => {
  const roomId = await makeRoom()
  const [computer, another] = [anna, anna].map(createComputer)
  const [shop, site] = [await computer.createProject('Магазин'), await computer.createProject('Сайт')]
  // The two unnested lists are crossed, giving 2 projects × 3 kinds = 6 connected services.
  // Nothing asks for 'gmail', so it shows that being connected is not enough to be granted.
  await service.query(
    `insert into ai_project_connections (project_id, connection_type, display_name, status)
    select project::uuid, type, type, 'connected' from unnest($1::text[]) project, unnest($2::text[]) type`,
    [
      [shop.id, site.id],
      ['github-repository', 'subscription-backend', 'gmail'],
    ],
  )
  // Reads the grants from the tables themselves, sorted by kind, so the repository comes before
  // the database in the expectations.
  const used = () =>
    service.query(
      `select project_id, connection_type, permission_mode from ai_room_connection_grants
      join ai_project_connections on id = connection_id where conversation_id = $1 order by connection_type`,
      [roomId],
    )
  // The rooms here are saved with 'advice', which `saveRoom` turns into the permission mode
  // 'read_only'.
  const mode = { permission_mode: 'read_only' }
  const repository = { connection_type: 'github-repository', ...mode }
  const database = { connection_type: 'subscription-backend', ...mode }
  const plan = buildRoomBrainPlan(settings(roomId))
  // Makes the plan itself need the repository. The move at the end relies on this, since by then
  // the room's own list no longer names it.
  plan.steps[0].connectionTypes = ['github-repository']
  const room = settings(roomId, { projectId: shop.id, workflow: plan })
  await computer.saveRoom({ ...room, connectionTypes: ['github-repository', 'subscription-backend'] })
  expect(await used()).toMatchObject([repository, database])

  // The same room with a shorter list: the grant for the repository has to be withdrawn, not
  // merely left out of the new rows.
  await computer.saveRoom({ ...room, connectionTypes: ['subscription-backend'] })
  expect(await used()).toEqual([{ project_id: shop.id, ...database }])
  expect((await another.getRoom(roomId))?.connectionTypes).toEqual(['subscription-backend'])

  // The move looks for the shared kinds and those named in the plan's steps among the connected
  // services of the new project. So the repository returns although the last save dropped it, and
  // the grants that pointed to the first project's connections are gone.
  await another.assignRoomToProject(roomId, site.id)
  expect(await used()).toEqual([repository, database].map((service) => ({ project_id: site.id, ...service })))
})

test('agents of its project are shown in a room as such, and its own before them', async () => {
  const computer = createComputer(anna)
  const roomId = await makeRoom()
  const project = await computer.createProject('Редакция')
  // The writer is installed in the room itself; the loop below installs both agents in the
  // project.
  await computer.saveRoom(settings(roomId, { projectId: project.id, agentTemplateIds: [WRITER] }))
  const place = { targetType: 'project', targetId: project.id } as const
  // A new repository for each look, so the answer does not come from what an earlier one has kept.
  const shown = async (person: Person) => {
    const { installed } = await createComputer(person).getRoomOverview(roomId)
    return installed.map(({ agentTemplateId, isOfProject }) => [agentTemplateId, isOfProject])
  }
  for (const agent of [WRITER, EDITOR])
    await computer.installListing(`ruvo-${agent}`, { ...place, autonomy: 'approval' })
  // The writer is installed in both places but is listed once, as the room's own; the editor comes
  // from the project only.
  const both = [
    [WRITER, false],
    [EDITOR, true],
  ]
  expect(await shown(anna)).toEqual(both)
  expect(await shown(boris)).toEqual(both)

  // With the room's own writer removed, the project's writer shows through and its flag turns to
  // true. The editor was only in the project, so it vanishes altogether.
  await computer.uninstallListing(`ruvo-${WRITER}`, { targetType: 'room', targetId: roomId })
  await computer.uninstallListing(`ruvo-${EDITOR}`, place)
  expect(await shown(boris)).toEqual([[WRITER, true]])
})

test('moved to two projects at the same time, a room belongs to one of them', async () => {
  const computer = createComputer(anna)
  const roomId = await makeRoom()
  // `createProject` is handed over bare, so it has to work without `this`.
  const projects = await Promise.all(['Север', 'Юг'].map(computer.createProject))
  const ids = projects.map(({ id }) => id)
  // A race does not go wrong each time it is run, so the two moves are repeated over the same
  // room.
  for (let time = 0; time < 10; time++) {
    // Each move gets its own repository, so nothing on one computer can put the two in order: only
    // the service can.
    await Promise.all(ids.map((id) => createComputer(anna).assignRoomToProject(roomId, id)))
    const links = await service.query<{ project_id: string }>(
      'select project_id from ai_project_rooms where conversation_id = $1',
      [roomId],
    )
    // Exactly one link must remain. Which project wins is left open, so the pattern accepts either
    // id.
    expect(links).toEqual([{ project_id: expect.stringMatching(ids.join('|')) }])
  }
})

test('a room whose save broke off is saved whole by the next try, and never in another person’s name', async () => {
  const roomId = await makeRoom()
  let asks = 0
  // Number of the write whose answer gets lost. At 0 none is, because `asks` is raised before it
  // is compared; that lets the project below be created undisturbed.
  let breaks = 0
  let who = anna.id
  const broken = connect(service, async (address, asked) => {
    // The request is sent before anything is thrown, so the service has already done the work when
    // the client sees a failure. Reads and calls outside `/rest/` are not counted.
    const answer = await fetch(address, asked)
    if (asked?.method === 'GET' || !answer.url.includes('/rest/')) return answer
    asks += 1
    if (asks === breaks) throw new TypeError('fetch failed') // it arrived: only the answer is lost
    return answer
  })
  const { session } = (await anna.client.auth.getSession()).data
  await broken.auth.setSession(session!)
  // Held in a variable so that the end of the test can look at the keys written to it.
  const keyValue = createMemoryStore()
  const computer = createAiPlatformRepository({
    backend: broken,
    keyValue,
    secure: createMemoryStore(),
    appState: createTestAppState(),
    // Read anew at each call, which lets the test change the account in the middle of a save.
    userId: () => who,
  })
  const project = await computer.createProject('Блог')
  // The count starts again with each try, so `breaks` means the same position in every save.
  const save = () => {
    asks = 0
    return computer.saveRoom(settings(roomId, { projectId: project.id }))
  }
  const isBroken = () =>
    save().then(
      () => false,
      () => true,
    )
  // Loses the first answer, then the second, and so on, each time over what the earlier tries left
  // behind, until a save ends before reaching that number. With 7 writes, tries 1 to 7 would fail
  // and the eighth would pass.
  for (breaks = 1; await isBroken();) breaks += 1
  // Six or more saves must have broken off; otherwise the loop would have proved little.
  expect(breaks).toBeGreaterThan(6)
  expect(await createComputer(anna).getRoom(roomId)).toMatchObject({
    projectId: project.id,
    autonomy: 'advice',
    agentTemplateIds: expect.arrayContaining([WRITER, EDITOR]),
  })

  // The save starts as Anna and the account changes while it is under way. It has to fail, and
  // nothing may be kept under a key with Boris's id.
  const saving = save()
  who = boris.id
  await expect(saving).rejects.toThrow('Authentication')
  expect([...keyValue.values.keys()].filter((key) => key.includes(boris.id))).toEqual([])
})

// The failing request ends at once while other POSTs are held back for 50 ms. A save that rejected
// at the first error, as `Promise.all` does, would leave some of them running.
test('a save that fails ends when nothing of it is under way any more', async () => {
  const roomId = await makeRoom()
  let underWay = 0
  const line = connect(service, async (address, asked) => {
    underWay += 1
    try {
      const sent = typeof asked?.body === 'string' ? asked.body : ''
      // A body that names the writer's template fails without being sent.
      if (sent.includes(`"template_id":"${WRITER}"`)) throw new TypeError('fetch failed')
      if (asked?.method === 'POST') await new Promise((resolve) => setTimeout(resolve, 50))
      return await fetch(address, asked)
    } finally {
      // In `finally`, so failed requests are counted out as well as answered ones.
      underWay -= 1
    }
  })
  await line.auth.setSession((await anna.client.auth.getSession()).data.session!)
  const computer = createComputer({ ...anna, client: line })
  const project = await computer.createProject('Блог')
  await expect(computer.saveRoom(settings(roomId, { projectId: project.id }))).rejects.toThrow('fetch failed')
  // Checked straight after the rejection, with no waiting in between: the save itself must have
  // waited for the rest.
  expect(underWay).toBe(0)
})

test('a room isn’t saved without one of its agents', async () => {
  // One real agent and one unknown: the whole team is refused, rather than saved without the
  // second.
  const room = settings(await makeRoom(), { agentTemplateIds: [WRITER, 'nobody'] })
  await expect(createComputer(anna).saveRoom(room)).rejects.toThrow('agent_not_found')
})

test('a member without the right changes neither how freely agents act nor who they are', async () => {
  const roomId = await makeRoom()
  await createComputer(anna).saveRoom(settings(roomId))
  const others = createComputer(boris)
  // 42501 is the PostgreSQL code for insufficient privilege; it has to reach the caller unchanged.
  await expect(others.setRoomAutonomy(roomId, 'autonomous')).rejects.toMatchObject({ code: '42501' })
  await expect(
    others.installListing('ruvo-ruvo-core-001', {
      targetType: 'room',
      targetId: roomId,
      autonomy: 'approval',
    }),
  ).rejects.toThrow()
  const place = { targetType: 'room', targetId: roomId } as const
  const remove = (computer = others) => computer.uninstallListing(`ruvo-${WRITER}`, place)
  // A removal that the service does not carry out must be reported as an error. Both agents are
  // therefore still listed on the next line.
  await expect(remove()).rejects.toThrow('listing_not_removed')
  expect(await others.listInstalledListingsForTarget('room', roomId)).toHaveLength(2)
  await remove(createComputer(anna))
  // Removing what is already gone succeeds for somebody who has the right, so a repeated request
  // does no harm.
  await remove(createComputer(anna)) // the first answer may have been lost
  expect(await others.listInstalledListingsForTarget('room', roomId)).toHaveLength(1)
  await createComputer(anna).setRoomAutonomy(roomId, 'approval')
  expect((await others.getRoom(roomId))?.autonomy).toBe('approval')
})

test('what a room does by itself needs a plan, a time and a place on earth', async () => {
  const computer = createComputer(anna)
  const roomId = await makeRoom()
  // Saving with agents stores a plan, and the trigger is set on that plan.
  await computer.saveRoom(settings(roomId))
  // A stray space, a wrong order and a repeated time: ' 09:00', '08:00', '09:00' must be stored as
  // '08:00', '09:00'.
  const trigger = {
    type: 'schedule',
    enabled: true,
    timezone: 'Europe/Warsaw',
    times: [' 09:00', '08:00', '09:00'],
  } as const
  await computer.setRoomWorkflowTrigger(roomId, { ...trigger, times: [...trigger.times] })
  expect((await computer.getRoomBrainOverview(roomId)).workflow?.trigger).toMatchObject({
    type: 'schedule',
    enabled: true,
    timezone: 'Europe/Warsaw',
    times: ['08:00', '09:00'],
    authorizedToolKeys: [],
  })
  await expect(
    computer.setRoomWorkflowTrigger(roomId, { type: 'schedule', enabled: true, timezone: '', times: [] }),
  ).rejects.toThrow('A timezone')
  // whatever an older service has let in, the screen that mends it opens
  await service.query(
    `update ai_room_workflows set trigger_definition = trigger_definition
      || '{"weeklySlots": [{"day": "1", "time": "9"}], "startsOn": "2027-01-31"}' where conversation_id = $1`,
    [roomId],
  )
  // The update adds keys to the stored trigger and leaves its times alone. A slot whose day is
  // text and whose time is '9' must not keep the rest from being read.
  const { workflow } = await computer.getRoomBrainOverview(roomId)
  expect(workflow?.trigger).toMatchObject({ times: ['08:00', '09:00'], startsOn: '2027-01-31' })
})

test('without a service, rooms and projects live on this computer', async () => {
  // With no person there is no service either, so everything below is kept by the repository
  // itself and a made-up room id will do.
  const computer = createComputer(null)
  const project = await computer.createProject('Дом')
  await computer.saveRoom(settings('room', { projectId: project.id }))
  await computer.installListing('ruvo-ruvo-core-001', {
    targetType: 'room',
    targetId: 'room',
    autonomy: 'approval',
  })
  await expect(
    computer.installListing('nobody', { targetType: 'room', targetId: 'room', autonomy: 'approval' }),
  ).rejects.toThrow('listing_not_found')
  expect(await computer.listProjects()).toMatchObject([{ name: 'Дом', roomIds: ['room'] }])
  expect(await computer.listProjectConnections(project.id)).toHaveLength(20)
  // `available` tells whether the service's Brain is there, not whether a plan exists: the local
  // room has one all the same.
  const { workflow, available } = await computer.getRoomBrainOverview('room')
  expect(available).toBe(false)
  // The agent installed after the save has received a step too, placed before the closing one.
  expect(workflow?.steps.map(({ agentTemplateId }) => agentTemplateId)).toEqual([
    WRITER,
    EDITOR,
    'ruvo-core-001',
    undefined,
  ])
  // Removes the room together with its installations, so no installed listing is left afterwards.
  await computer.deleteRoom('room')
  expect(await computer.getRoom('room')).toBeUndefined()
  expect(await computer.listInstalledListingIds()).toEqual([])
})

test('a plan keeps the steps of agents that are there, and gives the others one', () => {
  // The smallest complete step; the test varies only the key, the agent and the dependencies.
  const step = (key: string, agentId: string, dependsOn: string[] = []) => ({
    key,
    agentId,
    dependsOn,
    position: 0,
    title: key,
    objective: '',
    requiredCapabilities: [],
    connectionTypes: [],
    toolKeys: [],
    risk: 'low' as const,
    approval: 'inherit' as const,
    waitingFor: 'none' as const,
  })
  const { workflow } = { workflow: buildRoomBrainPlan(settings('room', { agentTemplateIds: [] })) }
  // The room has the writer and the editor. 'gone' belongs to an agent outside it, and the editor
  // appears only in the verifying step, which does not count as work of its own.
  const steps = [
    step('added_specialist_1', WRITER),
    step('gone', 'x'),
    step('last', WRITER, ['added_specialist_1', 'gone']),
    step('brain_verify', EDITOR), // which the Brain does itself
  ]
  const plan = buildRoomBrainPlan(settings('room', { workflow: { ...workflow, steps } }))
  // 'gone' is dropped, also from what 'last' depends on. The editor gets a new step, with '_next'
  // added because 'added_specialist_1' is taken. Verification waits for the two steps that no
  // other step depends on; 'added_specialist_1' is already covered through 'last'.
  expect(plan.steps.map(({ key, dependsOn }) => [key, dependsOn])).toEqual([
    ['added_specialist_1', []],
    ['last', ['added_specialist_1']],
    ['added_specialist_1_next', []],
    ['brain_verify', ['last', 'added_specialist_1_next']],
  ])
})
