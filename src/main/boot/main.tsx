import '../../ui/theme/theme.css' // first: it settles which styles overrule which
import { createRoot } from 'react-dom/client'
import RootLayout from '../../../routes/_layout.tsx'
import { deviceLanguage, i18n, loadAiTexts } from '../../i18n/index.ts'
import { AI_PLATFORM_ENABLED, createRouter, openChat } from '../../page/navigation/index.ts'
import { onNoticeClick } from '../../page/notices/index.ts'
import { createPreferences } from '../../page/preferences/index.ts'
import { keyValue } from '../../page/storage/index.ts'
import { table } from './routes.ts'
import { startServices } from './services.ts'

/** A session may have to be renewed over a slow line before it is known who is here. */
const PATIENCE_MS = 500

const router = createRouter(window)
onNoticeClick((id) => openChat(router, id))

const services = startServices()

// What fails here is told when the screen is drawn.
const load = async (path: string) =>
  table
    .find(path)
    ?.load()
    .catch(() => {})

/** Fetched beside the texts, not after them: the chats for whoever is signed in, the door for everybody else. */
const firstScreen = new Promise((resolve) => {
  const stop = services.accounts.store.subscribe(({ user, loading }) => {
    if (!user && loading) return
    stop()
    const { path } = router.place()
    const paths = user ? ['/chats', '/chat/next', ...(path === '/' ? [] : [path])] : [path]
    resolve(Promise.all(paths.map(load)))
  })
  setTimeout(resolve, PATIENCE_MS)
})

const preferences = createPreferences({
  store: keyValue,
  systemTheme: matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'light',
  systemLanguage: deviceLanguage(),
  changeLanguage: i18n.changeLanguage,
  clearLinkPreviews: () => services.messenger.previews?.clearLinkPreviews(),
})

// Drawn once the texts are there; without them it is still better than an empty window. Nothing is awaited at the top
// level: this file shares its chunk with all that the first screen imports, which would then wait for it for ever.
const texts = preferences
  .restore()
  .then(() => (AI_PLATFORM_ENABLED ? loadAiTexts() : undefined))
  .catch((error: unknown) => console.error('preferences', error))
void Promise.all([texts, firstScreen]).then(() =>
  createRoot(document.getElementById('root')!).render(
    <RootLayout preferences={preferences} router={router} table={table} services={services} />,
  ),
)
