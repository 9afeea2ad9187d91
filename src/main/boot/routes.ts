/*
 * Builds the route table from the screen files below routes, each imported only when its loader is
 * called, and adds the workshop pages outside production. The layout is left out, as it surrounds
 * the screens.
 */
import { createRouteTable, type LoadScreen } from '../../page/navigation/index.ts'

const files = import.meta.glob<Awaited<ReturnType<LoadScreen>>>([
  '../../../routes/**/*.tsx',
  '!../../../routes/_layout.tsx',
])

// For those who build the interface; the shipped one has no such addresses.
const workshop: Record<string, LoadScreen> =
  import.meta.env.MODE !== 'production'
    ? {
        _widgets: () => import('../workshop/WidgetsPage.tsx'),
        '_ai-kit': () => import('../workshop/AiKitPage.tsx'),
        '_ai-cards': () => import('../workshop/AiCardsPage.tsx'),
        _sidebar: () => import('../workshop/SidebarPage.tsx'),
      }
    : {}

/**
 * The key is what follows 'routes/': '../../../routes/chats.tsx' becomes 'chats.tsx'.
 */
export const table = createRouteTable({
  ...Object.fromEntries(
    Object.entries(files).map(([file, load]) => [file.replace(/^.*?routes\//, ''), load]),
  ),
  ...workshop,
})
