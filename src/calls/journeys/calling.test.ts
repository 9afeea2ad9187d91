/*
 * Runs two people, and now and then a third or a second computer, through calls in one shared
 * direct chat and reads phase, tone, error and notices off each of them. The callers and the chat
 * are made once and kept for the whole run, so the order of tests matters: each one has to end
 * with both idle. A test that leaves a notice of a missed call empties that list itself. State
 * changes arrive by way of the service, so most checks poll until the wanted value appears; a
 * plain expect means that it must hold already.
 */
import { beforeAll, expect, test } from 'vitest'

import { i18n } from '../../i18n/index.ts'
import { createCallingWorld, soon, soonEqual, type Caller } from './world.ts'

const world = createCallingWorld()
let anna: Caller
let boris: Caller
let chat: string

beforeAll(async () => {
  // The language comes first, because the tests compare errors and notices with their Russian
  // texts.
  await i18n.changeLanguage('ru')
  ;[anna, boris] = await Promise.all([world.arrive(), world.arrive()])
  chat = await world.direct(anna, boris)
})

/**
 * Both variables are read anew on every poll, so this goes on working after a test puts another
 * caller into boris.
 */
const phases = () => [anna.phase(), boris.phase()]

/**
 * startCall settles while the other side may not ring yet, so acceptCall has to wait for
 * 'incoming'.
 */
async function talk() {
  await anna.calls.startCall(chat)
  await soonEqual(boris.phase, 'incoming')
  await boris.calls.acceptCall()
  await soonEqual(phases, ['active', 'active'])
}
/**
 * An ended call stays in the phase 'ended' for a while before it is idle. The tones are checked
 * without polling: by the time the phase is idle, nothing may sound.
 */
async function quiet() {
  await soonEqual(phases, ['idle', 'idle'])
  expect([anna.tone(), boris.tone()]).toEqual([null, null])
}

test('one rings, the other answers, they talk, and one hangs up for both', async () => {
  // The start isn't awaited yet: the ringback has to come without the test waiting for the start
  // to settle.
  const starting = anna.calls.startCall(chat, 'video')
  await soonEqual(anna.tone, 'ringback')
  await starting
  await soonEqual(boris.phase, 'incoming')
  expect(boris.tone()).toBe('ring')
  expect([...boris.notices.ringing.values()]).toEqual([
    `${anna.somebody.person.handle}: Входящий видеозвонок`,
  ])
  // Each side has the other as its peer, hence the crossed order.
  expect([boris.state().peer?.id, anna.state().peer?.id]).toEqual([anna.userId, boris.userId])
  expect([anna.phase(), anna.state().cameraEnabled]).toEqual(['calling', true])

  await boris.calls.acceptCall()
  await soonEqual(phases, ['active', 'active'])
  // Accepting also takes the system's notice away, or it would go on announcing a call that is
  // already answered.
  expect([anna.tone(), boris.tone(), boris.notices.ringing.size]).toEqual([null, null, 0])
  await soonEqual(() => anna.state().durationSeconds > 0, true)

  await anna.calls.hangUp()
  // 'ended' comes before 'idle', and an ordinary hang-up leaves no error on either side.
  await soonEqual(boris.phase, 'ended')
  expect([anna.error(), boris.error()]).toEqual([null, null])
  await quiet()
  expect([anna.notices.missed, boris.notices.missed]).toEqual([[], []])
})

test('a refusal is told to the caller, and is no missed call', async () => {
  await anna.calls.startCall(chat)
  await soonEqual(boris.phase, 'incoming')
  await boris.calls.declineCall()
  // The refusal reaches the caller as an error text, though startCall itself had long succeeded.
  await soonEqual(anna.error, 'Звонок отклонён')
  await quiet()
  expect(boris.notices.missed).toEqual([])
})

test('a caller who gives up leaves one notice of a missed call', async () => {
  await anna.calls.startCall(chat)
  await soonEqual(boris.phase, 'incoming')
  await anna.calls.hangUp()
  await quiet()
  await soonEqual(() => boris.notices.missed, ['Пропущенный звонок'])
  // The list lives as long as the caller, so it is emptied in place for the tests that follow.
  boris.notices.missed.length = 0
})

test('of two who call each other at once one rings, and they can talk', async () => {
  // Either of the two may win, and the loser's start rejects; Promise.all would throw that
  // rejection here instead of handing over both results.
  const [first, second] = await Promise.allSettled([anna.calls.startCall(chat), boris.calls.startCall(chat)])
  const refused = first.status === 'rejected' ? first : (second as PromiseRejectedResult)
  // Sorted, so that the check holds whoever won.
  expect([first.status, second.status].toSorted()).toEqual(['fulfilled', 'rejected'])
  expect(refused.reason).toHaveProperty('message', 'Пользователь сейчас занят другим звонком')

  // If anna's start was refused, boris is the caller and anna the callee; otherwise it is the
  // other way round.
  const [caller, callee] = first.status === 'rejected' ? [boris, anna] : [anna, boris]
  await soonEqual(() => [caller.phase(), callee.phase()], ['calling', 'incoming'])
  expect([caller.tone(), callee.tone()]).toEqual(['ringback', 'ring'])
  await callee.calls.acceptCall()
  await soonEqual(phases, ['active', 'active'])
  await callee.calls.hangUp()
  await quiet()
})

test('whoever talks is busy for a third, and goes on talking', async () => {
  const clara = await world.arrive()
  const toBoris = await world.direct(clara, boris)
  await talk()
  // There are two different refusals: clara hears that boris is busy, while anna, who is in a call
  // herself, is told to end that one first.
  await expect(clara.calls.startCall(toBoris)).rejects.toThrow('Пользователь сейчас занят другим звонком')
  await expect(anna.calls.startCall(chat)).rejects.toThrow('Сначала завершите текущий звонок')
  expect([...phases(), clara.phase(), clara.tone()]).toEqual(['active', 'active', 'idle', null])
  await anna.calls.hangUp()
  await quiet()
})

test('a second call that reaches somebody who talks is declined without a sound', async () => {
  const clara = await world.arrive()
  const toBoris = await world.direct(clara, boris)
  await talk()
  // startCall would be refused here, as the test before shows, so the ringing call is written
  // straight into the tables.
  await world.ringPastBusy(toBoris, clara, boris)
  // This chat is new and has had a single call, so the whole list of statuses can be compared.
  await soon(async () => expect(await world.statuses(toBoris)).toEqual(['declined']))
  expect([...phases(), boris.tone(), boris.notices.ringing.size]).toEqual(['active', 'active', null, 0])
  await anna.calls.hangUp()
  await quiet()
})

test('a start whose answer is lost on a line that breaks rings until the line is back, and no longer', async () => {
  const { network } = anna.somebody.person
  let isBroken = false
  // The first request to start a call reaches the service, but its answer is lost, and from then
  // on each request is dropped. For the start, isBroken turns true and gives 'loseAnswer';
  // whatever comes next finds it true and gives 'drop'.
  network.decide((url) => {
    if (isBroken) return 'drop'
    isBroken = url.includes('start_audio_call')
    return isBroken ? 'loseAnswer' : 'pass'
  })
  await expect(anna.calls.startCall(chat)).rejects.toThrow()
  // The start failed for anna, yet the service took the call, so boris rings while she is already
  // idle and silent.
  await soonEqual(boris.phase, 'incoming')
  expect([anna.phase(), anna.tone()]).toEqual(['idle', null])
  // With the line back, the call that anna gave up can be ended, and quiet() waits until boris has
  // stopped ringing.
  network.decide(() => 'pass')
  await quiet()
  boris.notices.missed.length = 0
})

test('called back before the last call is off the screen, it rings a moment later', async () => {
  const clara = await world.arrive()
  const toBoris = await world.direct(clara, boris)
  await talk()
  await boris.calls.hangUp()
  await clara.calls.startCall(toBoris)
  // Not polled on purpose: clara's start has succeeded while boris still shows the end of the last
  // call, and only later does hers ring.
  expect(boris.phase()).toBe('ended')
  await soonEqual(boris.phase, 'incoming')
  expect([clara.phase(), boris.state().peer?.id]).toEqual(['calling', clara.userId])
  await boris.calls.declineCall()
  await soonEqual(clara.phase, 'idle')
  await quiet()
})

test('a page that is loaded anew is in the call again, and as silent as before', async () => {
  await talk()
  boris.calls.toggleMuted()
  await new Promise(setImmediate) // it is written down at once, but not within the press
  // Signs the old page off and cuts its connections without hanging up, so the call is still there
  // for the page that comes next.
  boris.end()
  boris = await world.arriveAs(await boris.somebody.person.restart())
  await soonEqual(phases, ['active', 'active'])
  expect(boris.state().muted).toBe(true)
  await boris.calls.hangUp()
  await quiet()
})

test('with two computers the one that answers has the call, and the other falls silent', async () => {
  // The same person with a second phone of its own: the call rings on both, and each has its own
  // phase, tone and error.
  const second = await world.arriveAs(await boris.somebody.person.anotherComputer(world.folder()))
  await anna.calls.startCall(chat)
  await soonEqual(() => [boris.phase(), second.phase()], ['incoming', 'incoming'])
  await second.calls.acceptCall()
  await soonEqual(() => [anna.phase(), second.phase()], ['active', 'active'])
  await soonEqual(boris.error, 'Звонок принят на другом устройстве')
  await soonEqual(boris.phase, 'idle')
  expect(boris.tone()).toBe(null)
  await second.calls.hangUp()
  await soonEqual(() => [anna.phase(), second.phase()], ['idle', 'idle'])
  // Left on, this computer would ring along with boris in the tests that follow.
  second.end()
})

test('hung up while the microphone still opens, a call is over without a word', async () => {
  // Capture waits for this promise. The call rings at the other end meanwhile, so it can be hung
  // up before the microphone is there.
  const open = Promise.withResolvers<void>()
  anna.openSlowly(open.promise)
  const starting = anna.calls.startCall(chat)
  await soonEqual(boris.phase, 'incoming')
  await anna.calls.hangUp()
  open.resolve()
  // The start has to settle without an error, although the call was over before the microphone
  // opened.
  await starting
  anna.openSlowly()
  expect(anna.error()).toBe(null)
  await quiet()
  boris.notices.missed.length = 0
})

test('without a microphone the call goes on ringing, and it says why', async () => {
  await anna.calls.startCall(chat)
  await soonEqual(boris.phase, 'incoming')
  // The permission now fails with this text. acceptCall still resolves: the reason goes into the
  // state, and the call can be accepted again.
  boris.refuseDevices('Разрешите доступ')
  await boris.calls.acceptCall()
  expect([boris.phase(), boris.error(), boris.tone()]).toEqual(['incoming', 'Разрешите доступ', 'ring'])
  // Without a reason the refusal is lifted.
  boris.refuseDevices()
  await boris.calls.acceptCall()
  await soonEqual(phases, ['active', 'active'])
  expect(boris.error()).toBe(null)
  await anna.calls.hangUp()
  await quiet()
})

test('an answer that nobody heard of is an answer all the same', async () => {
  await anna.calls.startCall(chat)
  await soonEqual(boris.phase, 'incoming')
  const { network } = boris.somebody.person
  // The service gets the answer, but boris never hears that it did; he has to become active all
  // the same.
  network.decide((url) => (url.includes('answer_audio_call') ? 'loseAnswer' : 'pass'))
  await boris.calls.acceptCall()
  await soonEqual(phases, ['active', 'active'])
  network.decide(() => 'pass')

  // And a goodbye that doesn't get through is said again.
  let lost = 0
  // Only requests to end a call are counted. The first finds lost at 0, is dropped and makes it 1;
  // the second finds 1, passes and makes it 2. More than 1 in the end therefore proves a repeat.
  network.decide((url) => (url.includes('end_audio_call') && !lost++ ? 'drop' : 'pass'))
  await boris.calls.hangUp()
  await quiet()
  expect(lost).toBeGreaterThan(1)
})

test('who signs out while a call is on its way to the service leaves nobody ringing', async () => {
  const starting = anna.calls.startCall(chat)
  // The ringback is the sign that the start is under way, so the sign-out falls into the middle of
  // it.
  await soonEqual(anna.tone, 'ringback')
  await anna.calls.finish()
  anna.calls.selectUser(null)
  await starting
  // The chat holds the calls of earlier tests too, so the check is only that none of them still
  // rings.
  await soon(async () => expect(await world.statuses(chat)).not.toContain('ringing'))
  anna.calls.selectUser(anna.userId)
  await quiet()
  boris.notices.missed.length = 0
})

test('who signs out has hung up, and the next person sees nothing of it', async () => {
  await talk()
  await boris.calls.finish()
  boris.calls.selectUser(null)
  // Read at once, without polling: signing out has to clear the state before anybody else could
  // see it.
  expect([boris.phase(), boris.state().call]).toEqual(['idle', null])
  await soonEqual(anna.phase, 'idle')
  boris.calls.selectUser(boris.userId)
  // A new start succeeds only if the old call keeps neither of the two busy.
  await expect(anna.calls.startCall(chat)).resolves.toBeUndefined()
  await soonEqual(boris.phase, 'incoming')
  await anna.calls.hangUp()
  await quiet()
})
