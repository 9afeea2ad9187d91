/*
 * Runs the wizard against mocked platform and messenger calls, from the described task to the
 * saved room, and checks what is sent and what remains in the store after failures. Each test
 * takes a fresh wizard from setUp, so mocks and leftovers don't carry over. Most of them describe
 * a task and await the plan first, because create does nothing without a plan and a chosen agent.
 * The last test covers the sorting of services by itself.
 */
import { expect, test, vi } from 'vitest'
import { i18n, loadAiTexts } from '../../../i18n/index.ts'
import { CONNECTION_CATALOG, type AgentTemplate, type ProjectConnection } from '../../data/index.ts'
import { connectionChoices } from './connectionChoices.ts'
import { createWizard } from './wizard.ts'

// The language and its texts have to be there before a test runs, since an alert is compared word
// for word in Russian.
await i18n.changeLanguage('ru')
await loadAiTexts()

/**
 * The cast allows an agent with just the fields that these tests touch.
 */
const agent = (id: string, ...capabilities: string[]) => ({ id, name: id, capabilities }) as AgentTemplate
const connection = (type: string, status: ProjectConnection['status']) =>
  ({ id: `${type}-${status}`, projectId: 'shop', type, status, name: type }) as ProjectConnection

const workflow = { title: 'План', steps: [] }
/**
 * The filmer's capabilities are what puts videoGeneratorId into the saved room; the analyst is
 * available but not proposed.
 */
const planned = {
  category: 'marketing',
  agentIds: ['writer', 'filmer'],
  connectionTypes: ['stripe', 'gmail'],
  workflow,
  agents: [agent('writer'), agent('filmer', 'video_concept', 'media_generation'), agent('analyst')],
}

/**
 * Without a projectId the wizard starts with connections as an empty list, with one as null,
 * meaning not read yet.
 */
function setUp({ projectId = '' } = {}) {
  const platform = {
    planRoomSetup: vi.fn(async () => planned),
    listProjects: vi.fn(async () => [{ id: 'shop', name: 'Лён и море' }]),
    listProjectConnections: vi.fn(async () => [
      connection('stripe', 'connected'),
      connection('gmail', 'available'),
      connection('github-repository', 'connected'),
    ]),
    createProject: vi.fn(),
    saveRoom: vi.fn(async () => {}),
  }
  // The greeting fails in every test that gets as far as sending it. The wizard swallows that
  // error, so rooms must open all the same.
  const messenger = {
    createAiRoom: vi.fn(async () => ({ id: 'room', missingKeys: 0 })),
    sendAgentText: vi.fn(async () => Promise.reject(new Error('offline'))),
    deleteConversation: vi.fn(async () => {}),
  }
  const showAlert = vi.fn()
  const openChat = vi.fn()
  // A clock that stands at 0 makes createdAt predictable: 1970-01-01T00:00:00.000Z.
  const needs = { platform, messenger, projectId, showAlert, openChat, t: i18n.t, now: () => 0 }
  const wizard = createWizard(needs as unknown as Parameters<typeof createWizard>[0])
  // getState is handed over as a function, so each state() reads the current state and not a
  // snapshot from the start.
  return { wizard, platform, messenger, showAlert, openChat, state: wizard.store.getState }
}

test('a wish becomes a room with the chosen team and those services that it needs and has', async () => {
  const { wizard, platform, messenger, openChat, state } = setUp({ projectId: 'shop' })
  wizard.describe('  Нужно  письмо\nо предзаказе 🍂 ')
  await wizard.plan()
  expect(state()).toMatchObject({ step: 2, chosen: ['writer', 'filmer'] })
  // Removes the writer and then appends the analyst: ['writer', 'filmer'] becomes ['filmer',
  // 'analyst'].
  wizard.toggleAgent('writer')
  wizard.toggleAgent('analyst')
  wizard.followProject('shop')
  // The connections arrive in a later microtask. Creating before that would take the fallback for
  // unread ones and send the plan's types unfiltered.
  await vi.waitFor(() => expect(state().connections).toHaveLength(3))

  // The first call sets busy before it first waits, so the second finds it set and returns without
  // making a room.
  await Promise.all([wizard.create(), wizard.create()])
  // The title has its inner whitespace collapsed, while the task below is just trimmed and keeps
  // its double space and line break.
  expect(messenger.createAiRoom.mock.calls).toEqual([['Нужно письмо о предзаказе 🍂', []]])
  // Of three connections one is left: stripe is connected and in the plan, gmail is in the plan
  // but merely available, and the repository is connected but not in the plan.
  expect(platform.saveRoom.mock.calls).toEqual([
    [
      {
        roomId: 'room',
        projectId: 'shop',
        task: 'Нужно  письмо\nо предзаказе 🍂',
        category: 'marketing',
        agentTemplateIds: ['filmer', 'analyst'],
        connectionTypes: ['stripe'],
        autonomy: 'autonomous',
        workflow,
        videoGeneratorId: 'gemini_omni_flash',
        createdAt: '1970-01-01T00:00:00.000Z',
      },
    ],
  ])
  expect(openChat.mock.calls).toEqual([['room', 'Нужно  письмо\nо предзаказе 🍂']])

  wizard.describe('Другое')
  expect(state()).toMatchObject({ plan: null, chosen: [] })
})

test('a room that could not be set up leaves no chat behind, and all choices as they were', async () => {
  const { wizard, platform, messenger, showAlert, openChat, state } = setUp()
  wizard.describe('Письмо')
  await wizard.plan()
  wizard.goTo(4)
  // By now the chat exists, so the failure has to be answered by deleting it.
  platform.saveRoom.mockRejectedValue(new Error('Проект занят другой комнатой'))
  await wizard.create()
  expect(messenger.deleteConversation.mock.calls).toEqual([['room']])
  expect(showAlert.mock.calls).toEqual([['Не удалось создать AI-комнату', 'Проект занят другой комнатой']])
  expect(openChat).not.toHaveBeenCalled()
  // The step is still 4 and busy is null again, so the user can press once more.
  expect(state()).toMatchObject({ step: 4, chosen: ['writer', 'filmer'], busy: null })
})

test('a room that could be neither set up nor deleted is the one that the next try sets up', async () => {
  const { wizard, platform, messenger, openChat } = setUp()
  wizard.describe('Письмо')
  await wizard.plan()
  platform.saveRoom.mockRejectedValueOnce(new Error('offline'))
  // Both mocks fail once. The first create therefore remembers the room's id with its title, and
  // the second, whose title is the same, skips createAiRoom and saves with that id.
  messenger.deleteConversation.mockRejectedValueOnce(new Error('offline'))
  await wizard.create()
  await wizard.create()
  expect(messenger.createAiRoom).toHaveBeenCalledOnce()
  expect(openChat.mock.calls).toEqual([['room', 'Письмо']])
})

test('services that could not be read are given to the room all the same, as far as they are connected', async () => {
  const { wizard, platform, state } = setUp({ projectId: 'shop' })
  // After this failure connections stays null, which is different from an empty list: null sends
  // all the plan's types, [] would send none.
  platform.listProjectConnections.mockRejectedValue(new Error('offline'))
  wizard.describe('Реклама')
  await wizard.plan()
  wizard.followProject('shop')
  await wizard.create()
  const { connectionTypes } = state().plan!
  expect(platform.saveRoom.mock.calls).toEqual([
    [expect.objectContaining({ projectId: 'shop', connectionTypes })],
  ])
})

test('a project of somebody else is no choice, and late answers about another project change nothing', async () => {
  const { wizard, platform, state } = setUp({ projectId: 'strange' })
  const stop = wizard.followProject('strange')
  // The list of projects holds just shop, so the unknown id is replaced by the empty one.
  await vi.waitFor(() => expect(state().projectId).toBe(''))
  stop()
  // A promise resolved by hand lets the answer come after the project has been left.
  const late = Promise.withResolvers<ProjectConnection[]>()
  platform.listProjectConnections.mockReturnValue(late.promise)
  wizard.chooseProject('shop')
  // Starts following and stops at once; the request is already on its way, but its answer may no
  // longer be written to the store.
  wizard.followProject('shop')()
  wizard.chooseProject('')
  late.resolve([connection('stripe', 'connected')])
  // The wizard attached its handler to this promise earlier, so it has run by the time the test
  // goes on.
  await late.promise
  expect(state().connections).toEqual([])
})

test('services that the task needs come first; each kind is there, connected or not', () => {
  const stripe = connection('stripe', 'connected')
  // The plan names gmail first, yet the connected stripe leads. Gmail has no connection in the
  // input and still appears, as available.
  const { recommended, others } = connectionChoices([stripe, connection('own', 'connected')], 'shop', [
    'gmail',
    'stripe',
  ])
  expect(recommended.map(({ type, status }) => [type, status])).toEqual([
    ['stripe', 'connected'],
    ['gmail', 'available'],
  ])
  // The two recommended kinds are missing from the rest, and the connection of type own doesn't
  // make it longer.
  expect(others).toHaveLength(CONNECTION_CATALOG.length - 2)
})
