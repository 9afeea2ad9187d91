// Every way into an account, out of it, and to change it. Its code is loaded with the first of them.
import { AuthFlowError } from '../failures.ts'
import type { AccountService } from '../service.ts'
import { readHandle } from './identifiers.ts'
import { createLeaving } from './leaving.ts'
import { createPasswordGiving } from './password.ts'
import { createProfileEdits } from './profileEdits.ts'
import { createProtection } from './protection.ts'
import { createRegistration } from './registration.ts'
import { createSignIn } from './signIn.ts'
import { createTemporaryProfiles } from './temporary.ts'

type Needs = Parameters<typeof createPasswordGiving>[0] &
  Parameters<typeof createProfileEdits>[0] &
  Parameters<typeof createLeaving>[0] &
  Parameters<typeof createSignIn>[0]

export type Flows = ReturnType<typeof createFlows>

export function createFlows(needs: Needs) {
  const { service, foundation } = needs
  const givePassword = createPasswordGiving(needs)
  const newcomers: AccountService = {
    ...service,
    // Whoever was here before has their key pair in their backup: a new profile must not share it.
    async signUp(metadata) {
      await foundation.identity.clearDeviceIdentity()
      return service.signUp(metadata)
    },
  }

  return {
    async checkProfileEntry(typed: string) {
      const state = await service.entryState(readHandle(typed)).catch(() => undefined)
      if (!state) throw new AuthFlowError('welcome.errorCheckHandle')
      return state
    },

    createPasswordAccount: createRegistration({ ...needs, service: newcomers, givePassword }),
    signInWithPassword: createSignIn(needs),
    continueAnonymously: createTemporaryProfiles({ ...needs, service: newcomers }),
    protectProfile: createProtection({ ...needs, givePassword }),
    ...createProfileEdits(needs),
    ...createLeaving(needs),
  }
}
