// The whole interface, with a person signed in and chats in memory, and no service behind it.
import '../../src/ui/theme/theme.css'
import { createRoot } from 'react-dom/client'
import { createStore } from 'zustand/vanilla'

import type { Accounts } from '../../src/accounts/index.ts'
import { i18n, isLanguageCode, loadAiTexts } from '../../src/i18n/index.ts'
import { table } from '../../src/main/boot/routes.ts'
import { startServices } from '../../src/main/boot/services.ts'
import { dressed } from '../../src/messaging/testing/dressed.ts'
import { RootLayout } from '../../src/main/root/RootLayout.tsx'
import { AI_PLATFORM_ENABLED, createRouter } from '../../src/page/navigation/index.ts'
import { createPreferences } from '../../src/page/preferences/index.ts'
import { keyValue } from '../../src/page/storage/index.ts'
import { withCache } from './cache.ts'
import { madeUpCalls, madeUpHistories } from './calls.ts'
import { type CloudSample, madeUpCloud } from './cloud.ts'
import { madeUpFiles } from './files.ts'
import { madeUpState, ME, withEmoji } from './people.ts'
import { madeUpPreviews } from './previews.ts'

// Nothing waits at the top level: modules that share a file with this one would wait for it, and it for them.
async function openPlayground() {
  // Read before the address is replaced below, which drops the query.
  const query = new URLSearchParams(location.search)
  const language = query.get('language')
  // Must come before `createRouter` gets the window, so that the chosen path is already in the
  // address.
  history.replaceState(null, '', query.get('path') ?? '/chat/chat0')

  // Any theme but `dark` counts as light, and a missing or unknown language becomes Russian.
  const preferences = createPreferences({
    store: keyValue,
    systemTheme: query.get('theme') === 'dark' ? 'dark' : 'light',
    systemLanguage: isLanguageCode(language) ? language : 'ru',
    changeLanguage: i18n.changeLanguage,
    clearLinkPreviews: () => {},
  })
  await preferences.restore()
  if (AI_PLATFORM_ENABLED) await loadAiTexts()

  const services = startServices()
  const user = { id: ME, handle: ME, displayName: 'Анна', needsPhoneOnboarding: false }
  // Only the store is replaced, by one that already has a signed-in user. It holds nothing but
  // `user` and `loading`, hence the cast.
  const accounts = {
    ...services.accounts,
    store: createStore(() => ({ user, loading: false })),
  } as unknown as Accounts
  // The same id as in `user` and in the made-up state's `actorId`; a different one would split the
  // person in two.
  services.messenger.selectUser(ME)
  await services.messenger.refresh() // its own sample chats are there now, and can be replaced
  const { store } = services.messenger
  const madeUp = madeUpState(Number(query.get('chats') ?? 12), Number(query.get('messages') ?? 600))
  // `has` asks only whether the name is there, so `files=false` would turn it on as well. The same
  // goes for the other switches read this way.
  if (query.has('files')) {
    const chat0 = [...madeUp.messages.chat0, ...(await madeUpFiles('chat0'))]
    Object.assign(madeUp, { messages: { ...madeUp.messages, chat0 } })
  }
  // Comes after the files, so these get reactions too, and every fifth message is counted over the
  // joined list.
  if (query.has('emoji')) {
    const chat0 = withEmoji(madeUp.messages.chat0)
    Object.assign(madeUp, { messages: { ...madeUp.messages, chat0 } })
  }
  // Loaded only on request; otherwise `withAgents` and `agents` stay empty and the fallbacks below
  // apply: the plain state and the ordinary `services.ai`.
  const withAgents = query.has('agents') ? await import('./agents.ts') : null
  store.setState(withAgents?.madeUpRoom(madeUp) ?? madeUp)
  const linked = dressed(services.messenger, { previews: madeUpPreviews() })
  const messenger = query.has('cached') ? withCache(linked, madeUp) : linked
  const cloud = query.has('cloud') ? madeUpCloud(query.get('cloud') as CloudSample) : null
  const agents = withAgents?.madeUpAgents(services, query.get('agents') === 'scheduled')
  // Puts them within reach of scripts run in the page, which can then change the state while the
  // interface is open.
  Object.assign(globalThis, { store, cloud, agents })

  // Built once, so that each call of `callHistories` returns the same object.
  const histories = madeUpHistories(madeUp.conversations)
  createRoot(document.getElementById('root')!).render(
    <RootLayout
      preferences={preferences}
      router={createRouter(window)}
      table={table}
      services={{
        ...services,
        accounts,
        messenger,
        calls: madeUpCalls(query.get('call'), madeUp.conversations),
        cloud,
        ai: agents?.load ?? services.ai,
        callHistories: query.has('calls') ? () => histories : null,
      }}
    />,
  )
}
// Nobody awaits the promise, so a failure shows up as an unhandled rejection.
void openPlayground()
