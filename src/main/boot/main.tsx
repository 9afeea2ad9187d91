import '../../ui/theme/theme.css' // first: it settles which styles overrule which
import { createRoot } from 'react-dom/client'
import RootLayout from '../../../routes/_layout.tsx'
import { deviceLanguage, i18n } from '../../i18n/index.ts'
import { createRouter } from '../../page/navigation/index.ts'
import { onNoticeClick } from '../../page/notices/index.ts'
import { createPreferences } from '../../page/preferences/index.ts'
import { keyValue } from '../../page/storage/index.ts'
import { table } from './routes.ts'
import { startServices } from './services.ts'

const router = createRouter(window)
onNoticeClick((id) => {
  if (router.backTo('/chat/[id]', { id, panel: 'chats' })) return // its draft is there
  // As with a press in the list, another chat takes the place of an open one.
  const isInChat = router.place().path.startsWith('/chat/')
  router[isInChat ? 'replace' : 'push']('/chat/[id]', { id })
})

// On its way beside the texts, not after them. What fails here is told when the screen is drawn.
const load = async (path: string) =>
  table
    .find(path)
    ?.load()
    .catch(() => {})
const firstScreen = load(router.place().path)

const services = startServices()

// Whoever is signed in is led on to a chat: its screens come side by side, not one after another.
const stopWaiting = services.accounts.store.subscribe(({ user }) => {
  if (!user) return
  stopWaiting()
  for (const path of ['/chats', '/chat/next']) void load(path)
})

const preferences = createPreferences({
  store: keyValue,
  systemTheme: matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'light',
  systemLanguage: deviceLanguage(),
  changeLanguage: i18n.changeLanguage,
  clearLinkPreviews: () => services.messenger.previews?.clearLinkPreviews(),
})

// Drawn once the texts are there; without them it is still better than an empty window.
await preferences.restore().catch((error: unknown) => console.error('preferences', error))
await firstScreen
createRoot(document.getElementById('root')!).render(
  <RootLayout preferences={preferences} router={router} table={table} services={services} />,
)
