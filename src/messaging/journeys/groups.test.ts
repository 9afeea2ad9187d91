/*
 * Takes groups and AI rooms from their making to their end, with several people whose screens must
 * agree. One part checks who may do what as roles change; another cuts the connection at a chosen
 * request and checks that a retry or a failed change leaves no duplicate and no false state.
 * `network.decide` chooses what happens to each request: it passes, it is dropped, or it is
 * carried out and its answer lost. Results on other screens are awaited, because they come through
 * the service.
 */
import { expect, test } from 'vitest'

import { createWorld, soon, soonEqual, type Somebody } from './world.ts'

const world = createWorld()

test('a group lives through members coming, rising and going', async () => {
  const [anna, boris, clara] = await Promise.all([world.arrive(), world.arrive(), world.arrive()])
  await anna.searchContacts(boris.person.handle)
  const { id, missingKeys } = await anna.createGroup('Дача', [boris.userId])
  expect(missingKeys).toBe(0)
  await soonEqual(() => boris.getConversation(id)?.title, 'Дача')
  await anna.open(id)
  await boris.open(id)
  await anna.sendText(id, 'до Клары')
  await soonEqual(() => boris.texts(id), ['до Клары'])

  await expect(boris.addGroupMember(id, clara.userId)).rejects.toThrow('Нет прав')
  await anna.setGroupMemberRole(id, boris.userId, 'admin')
  // The new role has to reach Boris's own page before he acts on it.
  await soonEqual(() => boris.getConversation(id)?.canManageMembers, true)
  expect(await boris.addGroupMember(id, clara.userId)).toEqual({ missingKeys: 0 })
  await soonEqual(() => clara.getConversation(id)?.title, 'Дача')
  await clara.open(id)
  await boris.sendText(id, 'все в сборе')
  await soonEqual(() => clara.texts(id), ['все в сборе']) // nothing of what was said before her

  await boris.renameGroup(id, ' Дача 2 ')
  await soonEqual(() => [anna, clara].map((one) => one.getConversation(id)?.title), ['Дача 2', 'Дача 2'])
  // An admin may remove members but not the owner, and the owner can't leave either, so the group
  // ends below by being deleted.
  await expect(boris.removeGroupMember(id, anna.userId)).rejects.toThrow('Владельца')
  await boris.removeGroupMember(id, clara.userId)
  await soonEqual(() => clara.getConversation(id), undefined)
  await expect(anna.leaveGroup(id)).rejects.toThrow('Владелец не может')
  await boris.leaveGroup(id)
  expect(boris.getConversation(id)).toBeUndefined()
  // Clara was removed and Boris has left, so of three members the owner remains.
  await soonEqual(() => anna.getConversation(id)?.memberCount, 1)
  await anna.deleteConversation(id)
  await soonEqual(() => anna.store.getState().conversations, [])
})

test('a group whose making was cut off is found again, with its key, and made once', async () => {
  const [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  const titles = (one: Somebody) => one.store.getState().conversations.map(({ title }) => title)
  // The group is made at the service, but its maker doesn't hear so. With `alsoLooking` the search
  // for it by title fails too, and then createGroup can't tell and has to reject.
  const cutOff = (alsoLooking: boolean) =>
    anna.person.network.decide((url) => {
      if (url.includes('/rpc/create_group')) return 'loseAnswer'
      return alsoLooking && url.includes('title_aad=eq') ? 'drop' : 'pass'
    })
  cutOff(false)
  // The search still works here, so the lost answer goes unnoticed by the caller.
  const dacha = await anna.createGroup('Дача', [boris.userId])
  await soonEqual(() => titles(boris), ['Дача'])

  cutOff(true)
  await expect(anna.createGroup('Клуб', [boris.userId])).rejects.toThrow()
  await expect(anna.createGroup('Хор', [boris.userId])).rejects.toThrow()
  anna.person.network.decide(() => 'pass')
  // 'Хор' already exists at the service although its making was reported as failed. The retry has
  // to return that group: the lists below hold three titles, and a second 'Хор' would make four.
  const choir = await anna.createGroup('Хор', [boris.userId]) // asked for once more: the same one
  for (const one of [anna, boris]) {
    await soon(async () => {
      await one.refresh()
      expect(titles(one).toSorted()).toEqual(['Дача', 'Клуб', 'Хор'])
    })
  }
  expect(new Set([dacha.id, choir.id]).size).toBe(2)
})

test('a group has a name that can be seen', async () => {
  const anna = await world.arrive()
  // Trimming alone wouldn't do: the zero-width space, the Hangul filler and the empty braille
  // pattern aren't whitespace to JavaScript, yet show nothing. The last name is one character over
  // the limit of 80.
  for (const name of ['', ' \n', '\u200b\u2060', '\u3164', '\u2800', 'x'.repeat(81)])
    await expect(anna.createGroup(name, [])).rejects.toThrow('от 1 до 80')
  // This emoji holds a zero-width joiner between the woman and the rocket. A check that strips
  // invisible characters from the name itself would break it into two pictures.
  const { id } = await anna.createGroup(' 👩‍🚀 ', [])
  expect(anna.getConversation(id)?.title).toBe('👩‍🚀')
  await expect(anna.renameGroup(id, '\u200b')).rejects.toThrow('от 1 до 80')
})

test('in an AI room its owner says who may change what', async () => {
  const [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  const { id, missingKeys } = await anna.createAiRoom('Лаборатория', [boris.userId])
  expect(missingKeys).toBe(0)
  expect(anna.getConversation(id)?.aiRoom).toEqual({
    provider: 'auto',
    teamMode: 'auto',
    allowWeb: true,
    allowImages: true,
  })
  await soonEqual(() => boris.getConversation(id)?.canManageAiAgents, false)
  const rights = { canManageAiAgents: true, canManageAiProject: false }
  // Boris can't raise himself, and the owner's own rights can't be changed, even by the owner.
  await expect(boris.setGroupMemberAiPermissions(id, boris.userId, rights)).rejects.toThrow('Только владелец')
  await expect(anna.setGroupMemberAiPermissions(id, anna.userId, rights)).rejects.toThrow('Права владельца')
  await anna.setGroupMemberAiPermissions(id, boris.userId, rights)
  await boris.refresh()
  await soon(() => expect(boris.getConversation(id)).toMatchObject(rights))

  // The group and its mark as an AI room are separate requests. With the second one dropped, no
  // plain group called 'Без метки' may be left in the list.
  anna.person.network.decide((url) => (url.includes('/ai_rooms') ? 'drop' : 'pass'))
  await expect(anna.createAiRoom('Без метки', [boris.userId])).rejects.toThrow()
  anna.person.network.decide(() => 'pass')
  await anna.refresh()
  const titles = () => anna.store.getState().conversations.map(({ title }) => title)
  await soonEqual(titles, ['Лаборатория'])

  let isMarked = false // then the line drops, and nobody hears that it was
  anna.person.network.decide((url, init) => {
    // Lets the mark through once with its answer lost and drops whatever follows, so nothing can
    // be looked up or undone afterwards. The retry must end with one 'Студия' that is an AI room.
    if (isMarked) return 'drop'
    isMarked = init?.method === 'POST' && url.includes('/ai_rooms')
    return isMarked ? 'loseAnswer' : 'pass'
  })
  await expect(anna.createAiRoom('Студия', [boris.userId])).rejects.toThrow()
  anna.person.network.decide(() => 'pass')
  const studio = await anna.createAiRoom('Студия', [boris.userId])
  expect(anna.getConversation(studio.id)?.aiRoom).toBeTruthy()
  await anna.refresh()
  expect(titles().toSorted()).toEqual(['Лаборатория', 'Студия'])
})

test('a group that becomes an AI room is one for its members at once', async () => {
  const [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  const { id } = await anna.createGroup('Лаборатория', [boris.userId])
  await soonEqual(() => boris.getConversation(id)?.title, 'Лаборатория')
  let loadedAt = Date.now()
  // Changes nothing on the network; it notes when Boris last asked for AI rooms.
  boris.person.network.decide((url) => {
    if (url.includes('/ai_rooms')) loadedAt = Date.now()
    return 'pass'
  })
  await soon(() => expect(Date.now() - loadedAt).toBeGreaterThan(1000)) // no other reason to look again
  // Written straight into the database, so no messenger of Anna's can announce it; Boris has to
  // learn of it from the service.
  await world.query('insert into public.ai_rooms (conversation_id) values ($1)', [id])
  await soonEqual(() => boris.getConversation(id)?.aiRoom?.provider, 'auto')
})

test('a refusal of the service puts the screen right', async () => {
  const [anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  const { id } = await anna.createGroup('Клуб', [boris.userId])
  await anna.open(id)
  await anna.sendText(id, 'раз')
  await anna.sendText(id, 'два')
  await soonEqual(() => anna.store.getState().messages[id].every(({ status }) => status !== 'sending'), true)
  const before = anna.texts(id)
  const row = anna.getConversation(id)
  // Writes to the service fail while reads still work, so a change can be refused and the true
  // state fetched.
  anna.person.network.decide((url, init) =>
    init?.method !== 'GET' && url.includes('/rest/') ? 'drop' : 'pass',
  )

  const ids = anna.store.getState().messages[id].map((message) => message.id)
  // Functions rather than promises: each attempt starts after the one before it has failed and
  // been undone, so their corrections don't mix.
  const attempts = [
    () => anna.deleteMessages(id, ids),
    () => anna.editText(id, ids[0], 'иначе'),
    () => anna.toggleReaction(id, ids[0], '👍'),
    () => anna.renameGroup(id, 'Иначе'),
    () => anna.clearHistory(id),
    () => anna.deleteConversation(id),
    () => anna.setRetention(id, 5),
  ]
  for (const attempt of attempts) await expect(attempt()).rejects.toThrow()
  expect(anna.texts(id)).toEqual(before)
  expect(anna.store.getState().messages[id][0].reactions).toEqual([])
  // The title, the retention time and the last message were each changed by an attempt, and `row`
  // kept the last message from before.
  expect(anna.getConversation(id)).toMatchObject({
    title: 'Клуб',
    retentionMinutes: undefined,
    lastMessage: row?.lastMessage,
  })

  anna.person.network.decide(() => 'pass')
  // Reloads from the service, which shows that the restored screen agrees with what is stored
  // there and not just with what was remembered.
  await anna.refreshConversationMessages(id)
  expect(anna.texts(id)).toEqual(before)
  await soon(() => expect(boris.getConversation(id)?.lastMessage).toBe('два'))
})
