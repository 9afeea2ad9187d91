/*
 * Plays signing in by phone with simulated computers and one service: a panel asks for a ticket,
 * the service receives the text that the ticket names, and the panel learns the outcome when its
 * window gets the focus. Depending on the number, this makes a new profile, links a signed-in one,
 * or leads to a known profile that still needs its password or another device's consent. Helpers
 * put whatever they start into `ends`, which is run after each test. The service stays, so each
 * test takes a number of its own.
 */
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'

import { startService, type Service } from '../../../dev/service/index.ts'
import { i18n, loadLanguage } from '../../i18n/index.ts'
import { createConversationKey, toBase64 } from '../../messaging/crypto/index.ts'
import { createTestAppState } from '../../service/testing/appState.ts'
import { startComputer, type Computer } from '../testing/computer.ts'
import { createPhoneLogins } from './phoneLogins.ts'
import { createPhoneSignIn, type PhoneSignIn } from './phoneSignIn.ts'

const PASSWORD = 'Пароль из десяти'

let service: Service
let ends: (() => void)[] = []
beforeAll(async () => {
  ;[service] = await Promise.all([startService(), loadLanguage('ru')])
})
afterAll(() => service.close())
afterEach(() => {
  for (const end of ends) end()
  ends = []
})

/**
 * Gives back what the check returned once it no longer throws, so a test can wait for a value and
 * go on with it.
 */
const soon = <T>(check: () => T) => vi.waitFor(check, { timeout: 15_000, interval: 50 })

let last = 0
/**
 * The first call gives +79005550001, the next +79005550002.
 */
const newNumber = () => `+7900555${String(++last).padStart(4, '0')}`

/**
 * With the disk of an earlier computer this is the same one started again; without, a new one.
 */
function start(disk?: Computer['disk']) {
  const computer = startComputer(service, disk ? { disk } : {})
  ends.push(computer.kill)
  return computer
}

/** What somebody who looks at the phone panel sees. */
function look({ accounts, user }: Computer) {
  const appState = createTestAppState()
  // Read once, when the panel opens: with somebody signed in the number is linked to their
  // profile, otherwise it signs in.
  const panel = createPhoneSignIn({ accounts, appState, linkUser: user()?.id })
  ends.push(panel.follow())
  const { getState } = panel.store
  return { ...panel, getState, returnToWindow: () => appState.tell('focus') }
}

async function text(panel: Pick<PhoneSignIn, 'store'>) {
  // The ticket exists only after `start` has succeeded, so that must be awaited first.
  const { ticket } = panel.store.getState()
  await service.receiveText(ticket!.phone, ticket!.message)
}

async function confirm(panel: ReturnType<typeof look>, phone: string) {
  panel.typePhone(phone)
  await panel.start()
  await text(panel)
  // The focus makes the panel ask for the status now instead of at some later time.
  panel.returnToWindow()
}

/** A profile with a password, a chat and this number. */
async function register(phone: string) {
  const computer = start()
  await computer.accounts.createPasswordAccount(`p${crypto.randomUUID().slice(0, 8)}`, PASSWORD)
  await computer.accounts.updateProfileName('Анна')
  const userId = computer.user()!.id
  await computer.foundation.device.ensureDeviceRegistered(userId)
  const sealed = { encrypted_title: 'x', encrypted_title_nonce: 'x', encrypted_title_aad: 'x' }
  const { data: chat } = await computer.backend
    .rpc('create_group', { member_ids: [], ...sealed })
    .throwOnError()
  const key = createConversationKey()
  await computer.foundation.keys.storeConversationKey(chat as string, key, userId)

  const panel = look(computer)
  await confirm(panel, phone)
  await soon(() => expect(panel.getState().isLinked).toBe(true))
  // Linking the number must leave the name as it was.
  expect(computer.user()).toMatchObject({ phone, displayName: 'Анна' })
  return { computer, userId, chat: chat as string, key: toBase64(key) }
}

test('a text from the phone makes a profile, also when the application ends in between', async () => {
  const phone = newNumber()
  const before = start()
  const { publicKey: stranger } = await before.foundation.identity.getOrCreateDeviceIdentity()
  const panel = look(before)
  panel.typePhone('+7 900')
  await panel.start()
  expect(panel.getState().error).toBe(i18n.t('phoneAuth.errors.invalid_phone'))
  panel.typePhone(phone)
  await panel.start()
  await text(panel)
  // The text has arrived, but this panel was never told to look. Only what lies on the disk can
  // carry the request on.
  before.kill()

  const computer = start(before.disk)
  // Nothing is typed here: following the panel must be enough to pick up the stored ticket and
  // finish.
  look(computer)
  await soon(() =>
    expect(computer.user()).toMatchObject({ phone, needsPhoneOnboarding: true, isProtected: false }),
  )
  const { publicKey } = await computer.foundation.identity.getOrCreateDeviceIdentity()
  // The new profile must not take over the key pair that lay on this computer before it.
  expect(toBase64(publicKey)).not.toBe(toBase64(stranger))

  // First the password, then the name: both in the order in which the screen sends them.
  await computer.accounts.protectProfile(PASSWORD)
  await computer.accounts.phone!.completeOnboarding('Вера', computer.user()!.id)
  await computer.accounts.refreshProfile()
  expect(computer.user()).toMatchObject({
    displayName: 'Вера',
    needsPhoneOnboarding: false,
    isProtected: true,
  })
  // A computer with an empty disk shows that the name and password reached the service, and that
  // the number serves as a login.
  const next = start()
  await next.accounts.signInWithPassword(phone, PASSWORD)
  expect(next.user()!.displayName).toBe('Вера')
})

test('another device lets a new computer into every chat, or keeps it out', async () => {
  const phone = newNumber()
  const { computer: owner, userId, chat, key } = await register(phone)
  const logins = createPhoneLogins({ accounts: owner.accounts, userId })
  ends.push(logins.follow())

  async function ask() {
    const next = start()
    const panel = look(next)
    await confirm(panel, phone)
    const { ticket } = await soon(() => {
      // The number belongs to a profile with a password, so the text alone doesn't sign in; the
      // panel offers the password while the owner is asked.
      expect(panel.getState().completion).toMatchObject({ recovery: 'password', userId })
      return panel.getState()
    })
    // The owner must see this very request: a refused one still on show would otherwise be
    // answered in its place.
    await soon(() => expect(logins.store.getState().login?.requestId).toBe(ticket!.id))
    return { next, panel }
  }

  const refused = await ask()
  await logins.reject()
  await soon(() => expect(refused.panel.getState().isDenied).toBe(true))
  // A refusal leaves nobody signed in, and the same number may ask again below.
  expect(refused.next.user()).toBeNull()

  const { next } = await ask()
  // Whatever else somebody tries there meanwhile: the pair that was told stays good.
  await next.foundation.identity.clearDeviceIdentity()
  await logins.allow()
  await soon(() => expect(next.user()?.id).toBe(userId))
  // Being signed in isn't enough: the chat's key must have come along, and be the one that the
  // owner stored.
  expect(toBase64((await next.foundation.keys.resolveConversationKey(chat, userId))!)).toBe(key)
})

test('the password opens the profile, and nobody is asked to let this computer in any more', async () => {
  const phone = newNumber()
  const { computer: owner, userId } = await register(phone)
  const next = start()
  const panel = look(next)
  await confirm(panel, phone)
  await soon(() => expect(panel.getState().completion?.recovery).toBe('password'))
  panel.typePassword('Не тот пароль')
  await panel.complete()
  // A wrong password must not use up the confirmed request, as the right one is sent on the same
  // ticket next.
  expect(panel.getState().error).toBe(i18n.t('profileRecovery.loginFailed'))
  panel.typePassword(PASSWORD)
  await panel.complete()
  expect(next.user()?.id).toBe(userId)
  // Signing in by password also withdraws the question to the other devices and drops the stored
  // ticket, so a later start has nothing to resume.
  expect(await owner.accounts.phone!.getPendingLogins()).toEqual([])
  expect(await next.accounts.phone!.loadTicket()).toBeUndefined()
})

test('the service decides when a request is over; the number is back in its field', async () => {
  const phone = newNumber()
  const computer = start()
  const panel = look(computer)
  panel.typePhone(phone)
  await panel.start()
  const answered = vi.spyOn(computer.accounts.phone!, 'getStatus')
  // As a computer sees it whose clock is fast.
  panel.store.setState(({ ticket }) => ({ ticket: { ...ticket!, expiresAt: '2020-01-01T00:00:00Z' } }))
  panel.returnToWindow()
  // The result is read without a pause after the focus, so the panel has to ask at once. Its own
  // clock says the ticket ended in 2020, yet the service's answer, still waiting, is what counts.
  expect(await answered.mock.results[0].value).toEqual({ state: 'waiting' })
  expect(panel.getState()).toMatchObject({ ticket: { phone }, error: undefined })

  // Now the request ends at the service itself, and the same return to the window must clear the
  // ticket but keep the number.
  await service.query('update private.phone_requests set expires_at = now() where phone = $1', [phone])
  panel.returnToWindow()
  const expired = { phone, ticket: undefined, error: i18n.t('phoneAuth.expired') }
  await soon(() => expect(panel.getState()).toMatchObject(expired))
})
