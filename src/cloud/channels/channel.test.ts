/*
 * Runs the channel model against a small service that remembers one chat and records what it is
 * asked. A method named in `failures` throws, so a test can let an action succeed and the reading
 * after it fail. The tests follow typed fields, messages and permissions through such sequences.
 */
import { expect, test } from 'vitest'
import type { CloudChat, CloudMethod } from '../../../supabase/functions/_cloud/contract.ts'
import type { CloudCall } from '../client/client.ts'
import { CloudError } from '../client/errors.ts'
import { createChannel } from './channel.ts'

async function setUp(rest: Partial<CloudChat> = {}) {
  let chat: CloudChat = { kind: 'channel', name: 'Ладога', status: 'active', is_public: false, ...rest }
  const asked: [CloudMethod, object][] = []
  const failures: Partial<Record<CloudMethod, Error>> = {}
  const call: CloudCall = async (method, params) => {
    // Recorded before a failure is thrown, so refused calls are in the list too.
    asked.push([method, params])
    if (failures[method]) throw failures[method]
    if (method === 'getChat') return chat
    // Keeps the update but gives a name of its own, to show whether the fields take the service's
    // spelling after a save.
    if (method === 'channels.update') chat = { ...chat, ...params, name: 'Ладога сегодня' }
    return []
  }
  const channel = createChannel({ chatId: 'c', call, refreshInbox: async () => {} })
  await channel.reload()
  // Leaves a notice of success and a second load behind, so the tests begin with a store that has
  // been through an action.
  await channel.invite(false)
  return { channel, asked, failures, shown: () => channel.store.getState() }
}

test('typed words stay through every action but the one that saves them', async () => {
  const { channel, shown, asked } = await setUp()
  channel.type({ name: ' Ладога  сегодня', isPublic: true, username: 'ladoga' })
  // Both actions read the chat again, and neither has saved the typed fields.
  await channel.invite(true)
  await channel.saveAvatar('f')
  expect(shown().fields).toMatchObject({ name: ' Ладога  сегодня', isPublic: true, username: 'ladoga' })

  await channel.saveSettings()
  // The last one is looked for, because saving the avatar has sent the same method before.
  expect(asked.findLast(([method]) => method === 'channels.update')?.[1]).toEqual({
    chat_id: 'c',
    name: ' Ладога  сегодня',
    description: '',
    is_public: true,
    username: 'ladoga',
  })
  expect(shown().fields.name).toBe('Ладога сегодня') // as the service keeps it
})

test('what was done counts as done though the lists could not be read again', async () => {
  const { channel, shown, failures } = await setUp({ permissions: ['members'] })
  // Fails the reading alone: the link is still created, so notice and error stand side by side.
  failures['channels.members'] = new CloudError('NETWORK', 'Нет связи')
  await channel.invite(false)
  expect([shown().notice, shown().error]).toEqual(['Изменения сохранены', 'Нет связи'])
  // Now the action itself fails, and the earlier notice has to go.
  failures.createChatInviteLink = new CloudError('LIMIT', 'Слишком много приглашений')
  await channel.invite(false)
  expect([shown().notice, shown().error]).toEqual(['', 'Слишком много приглашений'])
})

test('only those who may look after members ask for them', async () => {
  // By now the chat has been loaded twice, once directly and once after the invitation.
  const { asked } = await setUp({ permissions: ['publish'] })
  expect(asked.map(([method]) => method)).not.toContain('channels.members')
})
