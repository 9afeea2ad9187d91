/*
 * Cuts a registration short at each of its requests and checks that the same computer, started
 * again, can finish it. The list of requests is both the order that the first run must keep and
 * the source of the cases: ten requests with two fates each make twenty tests. Each test plays
 * twice at once, with the session still valid and with it expired, and ends with a sign-in from
 * another computer.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'

import { startService, type Service } from '../../dev/service/index.ts'
import { loadLanguage } from '../i18n/index.ts'
import { startComputer, type Computer } from './testing/computer.ts'

const PASSWORD = 'Пароль из десяти'
const PATIENCE = { timeout: 15_000 }

let service: Service
beforeAll(async () => {
  ;[service] = await Promise.all([startService(), loadLanguage('ru')])
})
afterAll(() => service.close())

/** Every request of a registration, in order. */
const requests = [
  'POST is_handle_available',
  'POST signup',
  'GET profile_key_backups',
  'GET conversation_members',
  'POST profile_key_backups',
  'POST protect-profile',
  'POST profile-password-login',
  'GET user',
  'POST token',
  'GET profiles',
]

/** What a person does who knows their login and password, as the screens ask for them. */
async function goOn({ accounts }: Computer, login: string) {
  // Until loading ends, a missing user may only mean that the start isn't through, and the wrong
  // branch would be taken.
  await vi.waitFor(() => expect(accounts.store.getState().loading).toBe(false), PATIENCE)
  const { user, unfinishedLogin } = accounts.store.getState()
  if (user?.isProtected) return
  if (user) await accounts.protectProfile(PASSWORD)
  else if (unfinishedLogin) await accounts.signInWithPassword(unfinishedLogin, PASSWORD)
  else await accounts.createPasswordAccount(login, PASSWORD)
}

const deaths = requests.flatMap((request, index) => [
  { request, when: 'before it left', index, fate: 'drop' as const },
  { request, when: 'before the answer came', index, fate: 'pass' as const },
])

test.each(deaths)('killed at $request, $when: the next start goes on', async ({ index, fate }) => {
  async function live(isNextDay: boolean) {
    // New for each run, because all of them register at one service, two at a time.
    const login = `p${crypto.randomUUID().slice(0, 8)}`
    const first = startComputer(service)
    let count = 0
    first.network.decide((url, init) => {
      expect(`${init?.method ?? 'GET'} ${url.replace(/\?.*/, '').split('/').at(-1)}`).toBe(requests[count])
      // Compared before it is raised: with index 2, two requests pass and the third one kills the
      // computer.
      if (count++ !== index) return 'pass'
      first.kill()
      return fate
    })
    // Not awaited, as the computer dies in the middle of it; the count tells when.
    void first.accounts.createPasswordAccount(login, PASSWORD)
    await vi.waitFor(() => expect(count).toBe(index + 1), PATIENCE)
    await first.network.settled()

    if (isNextDay) await first.letSessionExpire()
    const second = first.restart()
    // The second try reads the state anew, so it may go on from a later step than the first.
    await goOn(second, login).catch(() => goOn(second, login))
    expect(second.user()).toMatchObject({ handle: login, isProtected: true, needsProfileName: true })
    await second.accounts.updateProfileName('Анна')

    const other = startComputer(service)
    await other.accounts.signInWithPassword(login, PASSWORD)
    expect(other.user()).toMatchObject({ displayName: 'Анна' })
    second.kill()
    other.kill()
  }
  await Promise.all([live(false), live(true)])
})
