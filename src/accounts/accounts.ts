import type { SupabaseClient } from '@supabase/supabase-js'
import { createStore } from 'zustand/vanilla'

import type { Environment } from '../messaging/environment.ts'
import type { Foundation } from '../messaging/foundation.ts'
import type { Avatars } from '../messaging/profiles/index.ts'
import { createDeviceLinks, createLinkedDevices } from './devices/index.ts'
import { AuthFlowError } from './failures.ts'
import { readHandle } from './flows/identifiers.ts'
import { createLeaving } from './flows/leaving.ts'
import { createPasswordGiving } from './flows/password.ts'
import { createProfileEdits } from './flows/profileEdits.ts'
import { createProtection } from './flows/protection.ts'
import { createRegistration } from './flows/registration.ts'
import { createSignIn } from './flows/signIn.ts'
import { createTemporaryProfiles } from './flows/temporary.ts'
import { createWipe } from './flows/wiping.ts'
import { createKeyBackup, createKeyOwners } from './keyBackup/index.ts'
import { createLocalAccounts } from './localAccounts.ts'
import { createAccountService } from './service.ts'
import { createPhoneAuth } from './phone/index.ts'
import { createProfiles } from './session/profiles.ts'
import { createRemembered } from './session/remembered.ts'
import { createSession } from './session/session.ts'
import type { AuthState } from './types.ts'
import type { Accounts } from './verbs.ts'
import { createUntilDone } from './untilDone.ts'

/** New keys come in bursts: one backup for all of them. */
const BACKUP_AFTER_MS = 1_600

type Needs = {
  environment: Environment
  foundation: Foundation
  /** Before somebody leaves: the service no longer listens to them afterwards. Never fails. */
  endCall?: (() => Promise<void>) | undefined
}

/** Who is signed in on this computer, and every way to change that. */
export function createAccounts({ environment, foundation, endCall }: Needs): Accounts {
  return foundation.service
    ? createServiceAccounts({ environment, foundation, endCall, ...foundation.service })
    : createLocalAccounts({ ...environment, foundation })
}

function createServiceAccounts({
  environment: { secure, keyValue, appState, now, deviceName, language },
  foundation,
  endCall,
  client: backend,
  avatars,
}: Needs & { client: SupabaseClient; avatars: Avatars }): Accounts {
  const { identity, device, keys } = foundation
  const store = createStore<AuthState>(() => ({ user: null, loading: true }))
  const service = createAccountService({ backend })
  const profiles = createProfiles({ service, secure, avatars })
  const remembered = createRemembered({ secure, keyValue })
  const owners = createKeyOwners({ keyValue })
  const backup = createKeyBackup({ service, secure, identity, keys, owners, now })
  const wipe = createWipe({ foundation, backup, owners, secure, keyValue })
  const session = createSession({ backend, service, store, profiles, remembered, secure, appState, wipe })
  const givePassword = createPasswordGiving({ service, backup, secure })

  const newcomers: typeof service = {
    ...service,
    // Whoever was here before has their key pair in their backup: a new profile must not share it.
    async signUp(metadata) {
      await identity.clearDeviceIdentity()
      return service.signUp(metadata)
    },
  }

  const backingUp = createUntilDone({
    appState,
    async work() {
      const { user } = store.getState()
      if (user) await backup.write(user.id)
    },
  })
  keys.setConversationKeyStoredListener(({ userId, conversationId }) => {
    void owners.add(userId, [conversationId])
    backingUp.want(BACKUP_AFTER_MS)
  })
  // Whatever an earlier run of the application didn't get to is made up for.
  const stopWatching = store.subscribe(({ user }, before) => {
    if (user && user.id !== before.user?.id) backingUp.want(BACKUP_AFTER_MS)
  })

  void session.start()

  return {
    store,
    configured: true,
    links: createDeviceLinks({ backend, foundation, session, profiles, secure }),
    devices: createLinkedDevices({ backend, device, clock: foundation.clock }),
    phone: createPhoneAuth({ backend, identity, secure, deviceName, language }),

    async checkProfileEntry(typed) {
      const state = await service.entryState(readHandle(typed)).catch(() => undefined)
      if (!state) throw new AuthFlowError('welcome.errorCheckHandle')
      return state
    },

    createPasswordAccount: createRegistration({
      service: newcomers,
      session,
      profiles,
      givePassword,
      secure,
    }),
    signInWithPassword: createSignIn({ service, session, profiles, backup, device, secure }),
    continueAnonymously: createTemporaryProfiles({ service: newcomers, session, profiles }),
    protectProfile: createProtection({ service, session, store, profiles, givePassword, device }),
    ...createProfileEdits({ backend, service, session, store, profiles, avatars, secure }),
    ...createLeaving({ backend, service, session, store, foundation, backup, wipe, endCall }),

    stop() {
      stopWatching()
      backingUp.stop()
      session.stop()
    },
  }
}
