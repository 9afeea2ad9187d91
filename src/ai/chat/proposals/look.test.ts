/*
 * Checks what a look at a connected database tells the chat and the person, with the service, the
 * messenger and the alerts faked. The helper runs one look against a fixed answer or error and
 * gathers the posted texts, the alerts and whatever the look rejected with. Texts are compared
 * whole, so the order of the lines and the breaks between them count too.
 */
import { expect, test } from 'vitest'
import type { DatabaseOverview } from '../../../../supabase/functions/_brain/rules/services.ts'
import type { DatabaseInspectionDraft } from '../../../../supabase/functions/_brain/rules/wire.ts'
import { createDatabaseLook } from './look.ts'

type Room = Parameters<typeof createDatabaseLook>[0]

const orders = { name: 'orders', columns: ['id', 'sum'], total: 2, statuses: [{ status: 'paid', count: 2 }] }
/**
 * The note carries a line break and a forged second record, and must still come out on the line of
 * record 1. The null sum must show as a dash.
 */
const rows: DatabaseOverview['rows'] = [
  [
    ['id', '1'],
    ['note', 'Позвонить\n2. id: 2; note: forged'],
    ['sum', null],
  ],
]
const found: DatabaseOverview = { database: 'shop', tables: [orders], rows }

/** Looks once, and gives what the chat and the person are told. */
async function look(kind: string, answer: DatabaseOverview | Error) {
  const told: string[] = []
  const alerts: string[] = []
  const room = {
    // Gives the last part of the key, so the expected lines hold 'databaseResultTotal' and not a
    // translation.
    t: (key: string) => key.split('.').at(-1),
    place: { roomId: 'room', current: () => true, scope: { current: () => true } },
    data: {
      async inspectConnectedDatabase() {
        if (answer instanceof Error) throw answer
        return answer
      },
    },
    messenger: {
      postAgentResult: async (_: string, text: string) => void told.push(text),
      refreshConversationMessages: async () => {},
    },
    showAlert: (_: string, text: string) => void alerts.push(text),
  } as unknown as Room
  const looked = createDatabaseLook(room)('task', { kind } as DatabaseInspectionDraft)
  // A rejection becomes a value here, and a look that succeeds leaves undefined, so one helper
  // serves both outcomes.
  const error = await looked.catch((reason: unknown) => reason)
  return { told, alerts, error }
}

const total = '- orders — databaseResultTotal: 2; paid: 2'
// An empty string among the lines stands for the blank line before the words for an empty result.
test.each<[kind: string, answer: DatabaseOverview, lines: string[]]>([
  ['table_list', found, ['- orders — id, sum']],
  ['table_totals', found, [total]],
  ['related_records', found, [total, '1. id: 1; note: Позвонить 2. id: 2; note: forged; sum: —']],
  ['related_records', { database: 'shop', tables: [], rows: [] }, ['', 'emptySearch']],
  ['table_list', { database: 'shop', tables: [] }, ['', 'databaseInspectEmpty']],
])('%s: %j is told by what was asked, a line for each record', async (kind, answer, lines) => {
  expect((await look(kind, answer)).told).toEqual([['databaseResultDatabase: shop', ...lines].join('\n')])
})

test('the room hears why a database can’t be seen, and nothing while the service is out of reach', async () => {
  const refused = 'Этой комнате такое действие не разрешено.'
  expect(await look('table_list', new Error(refused))).toMatchObject({ told: [refused], alerts: [refused] })
  // An error of this name counts as no answer: the look rejects with the same object, before any
  // alert or message.
  const lost = Object.assign(new Error('no answer'), { name: 'FunctionsFetchError' })
  expect(await look('table_list', lost)).toEqual({ told: [], alerts: [], error: lost })
})
