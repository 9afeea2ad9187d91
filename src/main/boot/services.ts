/*
 * Builds the page's services in the order in which they need one another: environment, foundation,
 * messenger, calls, then accounts. Without a backend the calls, the cloud and the call histories
 * are null, while accounts and messenger exist all the same. The AI platform and the call
 * histories are handed out as functions: their code is imported at the first call, and later calls
 * get that same promise.
 */
import { createAccounts } from '../../accounts/index.ts'
import type { LoadAi } from '../../ai/AiProvider.tsx'
import type { AiEnvironment } from '../../ai/createAi.ts'
import { createCalls, type LoadCallHistories } from '../../calls/index.ts'
import { createCloud } from '../../cloud/index.ts'
import { i18n } from '../../i18n/index.ts'
import { sound } from '../../media/sound.ts'
import { createFoundation, createMessenger, type Messenger } from '../../messaging/index.ts'
import { AI_PLATFORM_ENABLED } from '../../page/navigation/switches.ts'
import type { Services } from '../root/RootLayout.tsx'
import { afterFirstPicture, expectFirstPicture, firstPictureDrawn } from '../../lib/work/firstPicture.ts'
import { untilLoaded } from '../../lib/work/untilLoaded.ts'
import { createPageEnvironment } from './environment.ts'

const { VITE_TALVEK_CLOUD_URL: cloudUrl, VITE_TALVEK_BACKEND_URL: serviceUrl = '' } = import.meta.env
/**
 * An empty cloud address falls back to the service's just as a missing one does, because of ||.
 * Slashes at the end are cut: 'host//' becomes 'host'.
 */
const cloudOrigin = (cloudUrl || serviceUrl).replace(/\/+$/, '')

/** Joins what runs behind the screens, once for the page. */
export function startServices() {
  if (!document.hidden) {
    expectFirstPicture()
    addEventListener('visibilitychange', firstPictureDrawn, { once: true }) // a hidden window draws nothing, but tells of messages
  }
  const environment = createPageEnvironment()
  const foundation = createFoundation(environment)
  const messenger = createMessenger(environment, foundation)
  const { backend: client } = environment
  const calls =
    client &&
    createCalls({
      ...environment,
      client,
      messenger,
      sound,
      stunUrls: import.meta.env.VITE_TALVEK_STUN_URLS?.split(',').filter(Boolean) ?? [],
      t: i18n.t,
      loadEquipment: async () => (await import('../../calls/equipment.ts')).equipment,
    })
  globalThis.talvekSayGoodbye = calls?.finish
  const accounts = createAccounts({ environment, foundation, endCall: calls?.finish })
  return {
    accounts,
    messenger,
    calls,
    cloud: client && createCloud({ ...environment, backend: client, origin: cloudOrigin }),
    ai: AI_PLATFORM_ENABLED
      ? laterAi({ ...environment, messenger, userId: () => accounts.store.getState().user?.id ?? null })
      : null,
    callHistories: laterHistories(environment, messenger, foundation.clock.now),
    device: foundation.device,
    // No open cache counts as nothing pending. A rejection is passed on, so the caller has to
    // decide what not knowing means.
    hasPendingOutbox: async () => (await foundation.caches.activeLocalCache()?.hasPendingOutbox()) ?? false,
    drawn: firstPictureDrawn,
  } satisfies Services
}

function laterAi(environment: AiEnvironment): LoadAi {
  let ai: ReturnType<LoadAi> | undefined
  const load = async () => (await untilLoaded(() => import('../../ai/index.ts'))).createAi(environment)
  // The promise is kept, not its result: whoever asks during the import joins it, and createAi
  // runs once.
  return () => (ai ??= load())
}

function laterHistories(
  { backend: client, appState }: ReturnType<typeof createPageEnvironment>,
  { observeMessengerRecovery: observeRecovery }: Messenger,
  now: () => number,
): LoadCallHistories | null {
  if (!client) return null
  let histories: ReturnType<LoadCallHistories> | undefined
  const load = async () => {
    // Even if the histories are asked for early, their import starts only after the first picture.
    await afterFirstPicture()
    const { openCallHistories } = await import('../../calls/history/index.ts')
    return openCallHistories({ client, appState, observeRecovery, now })
  }
  return () => (histories ??= load())
}
