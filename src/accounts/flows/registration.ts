/*
 * Makes a new account from a login and a password. Both are checked before anything is sent; then
 * one session flow signs up, remembers the profile, gives it the password and shows it. What the
 * service refuses or fails to answer on the way comes out as an AuthFlowError.
 */
import type { TextStore } from '../../service/surroundings.ts'
import { AuthFlowError, UnreachableError } from '../failures.ts'
import { validateProfilePassword } from '../rules/index.ts'
import type { AccountService } from '../service.ts'
import type { Profiles } from '../session/profiles.ts'
import type { Session } from '../session/session.ts'
import { items } from '../storedItems.ts'
import { readNewLogin } from './identifiers.ts'
import type { PasswordGiving } from './password.ts'

/** Login and password make a profile. Cut short at any point, the next start goes on from there. */
export function createRegistration({
  service,
  session,
  profiles,
  givePassword,
  secure,
}: {
  service: AccountService
  session: Session
  profiles: Profiles
  givePassword: PasswordGiving
  secure: TextStore
}) {
  /** When the answer to the first attempt got lost, the service lets only the same computer begin again at once. */
  async function ownSecret() {
    const kept = await secure.get(items.registration)
    if (kept) return kept
    const made = crypto.randomUUID()
    // Stored before it is sent, so an attempt whose answer got lost sends the same value the next
    // time.
    await secure.set(items.registration, made)
    return made
  }

  async function signUp(login: string) {
    const available = await service.isHandleAvailable(login).catch(() => {
      throw new AuthFlowError('welcome.errorCheckHandle')
    })
    if (!available) throw new AuthFlowError('entry.loginTaken')
    const registration = await ownSecret()
    const metadata = { handle: login, display_name: login, ruvo_entry_version: 2, registration }
    try {
      return await service.signUp(metadata)
    } catch {
      // Somebody may have been faster.
      const isFree = await service.isHandleAvailable(login).catch(() => true)
      // When this second question fails too, the login counts as free: "taken" is said only if the
      // service said so.
      throw new AuthFlowError(isFree ? 'welcome.errorCreateProfile' : 'entry.loginTaken')
    }
  }

  async function register(login: string, password: string) {
    const created = await signUp(login)
    // The login was sent as the display name, so a real name is still wanted; updateProfileName
    // turns the flag off.
    const profile = { ...(await profiles.sketch(created)), needsProfileName: true }
    session.rememberProfile(profile)
    try {
      // With false, the key backup is written before the service gets the password.
      const { user } = await givePassword(profile, password, false)
      const saved = await profiles.read(user).catch(() => undefined)
      // The password holds by now, so a failed read must not look like a failed registration: the
      // sketch is shown instead, marked as protected.
      session.show(saved ?? { ...profile, isProtected: true, isAnonymous: false })
    } catch (error) {
      throw new AuthFlowError(
        error instanceof UnreachableError ? 'phoneAuth.errors.unavailable' : 'entry.registrationRetry',
      )
    }
  }

  return async function createPasswordAccount(typed: string, password: string) {
    // A second press while a flow is running does nothing and throws nothing.
    if (session.isBusy()) return
    const login = readNewLogin(typed)
    validateProfilePassword(password)
    await session.flow(() => register(login, password))
  }
}
