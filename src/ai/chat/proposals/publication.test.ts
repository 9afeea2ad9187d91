/*
 * Runs a social publication from offer to result against a fake room and network, and checks which
 * calls are made and what the person and the chat are told. The helper builds the room around one
 * proposal, waits until it is up for review and returns a run that prepares and executes it.
 * Calls, posted texts and alerts gather in arrays shared by the runs of one room, so a second run
 * shows what a retry adds.
 */
import { expect, test, vi } from 'vitest'
import { createStore } from 'zustand/vanilla'
import { createSocialPublication } from './publication.ts'
import type { ProposalRoom } from './room.ts'

type Reply = Record<string, unknown>

/** A room in which something is to be published with a photo; `network` answers, or fails. */
async function open(network: (action: string) => Reply, draft: object = {}) {
  const asked: string[] = []
  const told: string[] = []
  const alerts: string[] = []
  const photo = {
    id: 'photo',
    attachment: { kind: 'image', mimeType: 'image/png', localUri: 'data:,abc', size: 3 },
  }
  const socialAction = { kind: 'post', connectionName: 'Страница', mediaMessageId: 'photo', ...draft }
  const snapshots = [{ runtime: { taskId: 'task' }, proposedAt: '1', socialAction }]
  const room = {
    t: (key: string) => `text ${key.split('.').at(-1)}`,
    place: { userId: 'anna', roomId: 'room', current: () => true, scope: { current: () => true } },
    board: { store: createStore(() => ({ snapshots })) },
    data: { proposalsDecidedUntil: async () => '', decideProposals: async () => {} },
    brain: {
      async callSocialAction({ action }: { action: string }) {
        asked.push(action)
        return network(action)
      },
    },
    messenger: {
      store: createStore(() => ({ messages: { room: [photo] } })),
      sendAgentText: async () => undefined,
      refreshConversationMessages: async () => {},
      postAgentResult: async (_: string, text: string) => void told.push(text),
    },
    showAlert: (_: string, text: string) => void alerts.push(text),
  } as unknown as ProposalRoom
  const publication = createSocialPublication(room)
  publication.show()
  // The decided mark is read asynchronously after show(), and there is no review before it
  // arrives; prepare() would return without doing anything.
  await vi.waitFor(() => expect(publication.store.getState().review).not.toBeNull())
  const run = async () => {
    // execute() acts only on a review in the 'prepared' stage, so this has to finish first. A
    // failure in either step ends in an alert, not in a rejection.
    await publication.prepare()
    await publication.execute()
  }
  return { run, asked, told, alerts }
}

const usual: Record<string, Reply> = {
  prepare_media: { mediaId: 'media', ready: true },
  complete_media: { ok: true },
  prepare: { draft: { id: 'draft' } },
  execute: { ok: true, state: 'published', providerPostId: '7' },
}

test('a publication that failed goes on where it stood: nothing is uploaded or prepared twice', async () => {
  let isDown = true
  const { run, asked, told, alerts } = await open((action) => {
    if (action === 'execute' && isDown) throw new Error('Сеть не отвечает')
    return usual[action]
  })
  // This run uploads, gets the draft id 'draft' and fails at execute. The second run finds that id
  // kept in the publication, so it adds a single 'execute' to the four calls before it.
  await run()
  isDown = false
  await run()
  expect(asked).toEqual(['prepare_media', 'complete_media', 'prepare', 'execute', 'execute'])
  // The reply has no post URL, so the text ends with the ID.
  expect([alerts, told]).toEqual([['Сеть не отвечает'], ['text success.\n\nСтраница\n\nID: 7']])
})

test.each<[string, object, Record<string, Reply>, string]>([
  ['its photo is gone', { mediaMessageId: 'other' }, {}, 'text mediaMissing'],
  [
    'the way up is open to all',
    {},
    { prepare_media: { mediaId: 'a', uploadUrl: 'http://a.b' } },
    'Сервер не подготовил загрузку публикации',
  ],
  [
    'nobody confirms it',
    {},
    { execute: { ok: true, state: 'accepted', providerPostId: '7' } },
    'Сервис не подтвердил публикацию',
  ],
  [
    'it may still be there',
    { kind: 'delete_content' },
    { prepare_delete: usual.prepare, execute_delete: { ok: true, state: 'deleted', providerPostId: '7' } },
    'Сервис не подтвердил удаление',
  ],
])('nothing is called done when %s', async (_, draft, replies, alert) => {
  // The replies of a case replace the usual ones by action name. The state 'deleted' without
  // `deleted: true`, for instance, leaves a deletion unconfirmed: one alert, and nothing posted.
  const { run, told, alerts } = await open((action) => ({ ...usual, ...replies })[action], draft)
  await run()
  expect([alerts, told]).toEqual([[alert], []])
})
