/*
 * Puts together everything that knows or changes who is signed in, as one object with a store and
 * verbs. With a service in the foundation that is the full set, without one a guest's. Store,
 * session and backup timer exist from the start, while links, devices, phone and flows are
 * imported by loaders given to `onUse`. All of them are handed the same store and session, so a
 * change made by one is seen by the others. The caller ends it with `stop`.
 */
import type { SupabaseClient } from '@supabase/supabase-js'
import { createStore } from 'zustand/vanilla'

import { afterFirstPicture } from '../lib/work/firstPicture.ts'
import { inBackground } from '../lib/work/matter.ts'
import { onUse } from '../lib/work/onUse.ts'
import type { Environment } from '../messaging/environment.ts'
import type { Foundation } from '../messaging/foundation.ts'
import type { Avatars } from '../messaging/profiles/index.ts'
import type { DeviceLinks, LinkedDevices } from './devices/index.ts'
import type { Flows } from './flows/index.ts'
import { createWipe } from './flows/wiping.ts'
import type { KeyBackup } from './keyBackup/index.ts'
import { createKeyOwners } from './keyBackup/keyOwners.ts'
import { createAccountService } from './service.ts'
import type { PhoneAuth } from './phone/index.ts'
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

/**
 * The names are needed at run time, before the module that has the verbs is loaded, and types are
 * gone by then. The `Record` type keeps the list complete: a verb added to `Flows` and forgotten
 * here doesn't compile.
 */
const flows: Record<keyof Flows, true> = {
  checkProfileEntry: true,
  createPasswordAccount: true,
  signInWithPassword: true,
  continueAnonymously: true,
  finishPhoneSignIn: true,
  refreshProfile: true,
  protectProfile: true,
  updateProfilePhoto: true,
  updateProfileName: true,
  markProfileLinked: true,
  discardRemoteSignedOutSession: true,
  signOut: true,
  deleteEverythingFromDevice: true,
}

/** Who is signed in on this computer, and every way to change that. */
export function createAccounts({ environment, foundation, endCall }: Needs): Accounts {
  // Spreading the service adds its `client` and `avatars` to the needs.
  return foundation.service
    ? createServiceAccounts({ environment, foundation, endCall, ...foundation.service })
    : createGuest({ environment, foundation })
}

/** In a build that names no service. */
function createGuest({ environment, foundation }: Needs): Accounts {
  // Loading until somebody has looked: `user: null` alone would already mean that nobody is here.
  const store = createStore<AuthState>(() => ({ user: null, loading: true }))
  // Begun at once and not at the first verb, as it also has to fill the store. The verbs wait for
  // this same promise, so there is one set of local accounts.
  const loading = import('./localAccounts.ts').then(({ createLocalAccounts }) =>
    createLocalAccounts({ ...environment, foundation, store }),
  )
  inBackground(loading) // it finds out by itself who is here
  const verbs = onUse<Flows>(flows, () => loading)
  // The three that need a service are null, so callers have to check before they offer them.
  return { store, configured: false, links: null, devices: null, phone: null, ...verbs, stop() {} }
}

function createServiceAccounts({
  environment: { secure, keyValue, appState, now, deviceName, language },
  foundation,
  endCall,
  client: backend,
  avatars,
}: Needs & { client: SupabaseClient; avatars: Avatars }): Accounts {
  // The order below follows who needs whom: profiles take the service, the wipe takes backup and
  // owners, and the session takes the wipe.
  const { identity, device, keys } = foundation
  const store = createStore<AuthState>(() => ({ user: null, loading: true }))
  const service = createAccountService({ backend })
  const profiles = createProfiles({ service, secure, avatars })
  const remembered = createRemembered({ secure, keyValue })
  const owners = createKeyOwners({ keyValue })
  const backup = onUse<KeyBackup>(
    { tryPassword: true, usePassword: true, write: true, open: true, restore: true, forget: true },
    async () => {
      await afterFirstPicture() // each start asks for it soon
      const { createKeyBackup } = await import('./keyBackup/keyBackup.ts')
      return createKeyBackup({ service, secure, identity, keys, owners, now })
    },
  )
  const wipe = createWipe({ foundation, backup, owners, secure, keyValue })
  const session = createSession({ backend, service, store, profiles, remembered, secure, appState, wipe })

  const backingUp = createUntilDone({
    appState,
    async work() {
      // Asks who is here when the work runs, not when it was wanted. If a key is stored and its
      // user has signed out before the wait is over, nothing is written.
      const { user } = store.getState()
      if (user) await backup.write(user.id)
    },
  })
  const backUpSoon = () => backingUp.want(BACKUP_AFTER_MS)
  keys.setConversationKeyStoredListener(({ userId, conversationId }) => {
    // Notes whose key it is, so that keys of several people on one computer can be told apart.
    // Nothing waits for it: the backup is asked for right away.
    void owners.add(userId, [conversationId])
    backUpSoon()
  })
  // Whatever an earlier run of the application didn't get to is made up for.
  const stopWatching = store.subscribe(({ user }, before) => {
    // The store also speaks up when a name or a photo changes, so the ids are compared. Nobody to
    // A asks for a backup, A to A with a new name doesn't, and neither does A to nobody.
    if (user && user.id !== before.user?.id) backUpSoon()
  })

  // Only after the subscription: a store doesn't tell a new listener what it already holds, so a
  // user found earlier would get no backup at the start.
  void session.start()

  return {
    store,
    configured: true,
    links: onUse<DeviceLinks>(
      {
        createDeviceLinkOffer: true,
        getOwnedDeviceLink: true,
        cancelDeviceLinkOffer: true,
        approveDeviceLinkOffer: true,
        claimDeviceLink: true,
        getClaimedDeviceLink: true,
        finishDeviceLink: true,
      },
      async () => {
        // Imported here and not at the top, so that a start which links no device doesn't load it.
        const { createDeviceLinks } = await import('./devices/deviceLinks.ts')
        return createDeviceLinks({ backend, foundation, session, profiles, secure })
      },
    ),
    devices: {
      now: foundation.clock.now,
      ...onUse<LinkedDevices>(
        { getLinkedProfileDevices: true, remotelySignOutLinkedDevice: true },
        async () => {
          const { createLinkedDevices } = await import('./devices/linkedDevices.ts')
          return createLinkedDevices({ backend, device })
        },
      ),
    },
    phone: onUse<PhoneAuth>(
      {
        getConfig: true,
        start: true,
        loadTicket: true,
        clearTicket: true,
        getStatus: true,
        complete: true,
        cancel: true,
        useKeys: true,
        completeOnboarding: true,
        getContacts: true,
        getPendingLogins: true,
      },
      async () => {
        const { createPhoneAuth } = await import('./phone/phoneAuth.ts')
        return createPhoneAuth({ backend, identity, secure, deviceName, language })
      },
    ),
    ...onUse<Flows>(flows, async () => {
      const { createFlows } = await import('./flows/index.ts')
      // Gets the very objects made above. A second session or store would change who is signed in
      // without the rest hearing of it.
      return createFlows({
        backend,
        service,
        session,
        store,
        profiles,
        avatars,
        secure,
        foundation,
        device,
        backup,
        backUpSoon,
        wipe,
        endCall,
      })
    }),

    stop() {
      // The watcher goes first, so that nothing the session does while it stops can ask for
      // another backup.
      stopWatching()
      backingUp.stop()
      session.stop()
    },
  }
}
