export { hrefOf, isChatsPath, type Params } from './href.ts'
export {
  Navigation,
  Redirect,
  useIsInFront,
  useLeaveGuard,
  usePath,
  useRouter,
  useScreenParams,
} from './Navigation.tsx'
export { openBeside, openChat } from './openChat.ts'
export { createRouter, type AppRouter, type MayLeave } from './router.ts'
export { createRouteTable, type LoadScreen, type RouteTable } from './routeTable.tsx'
export { ScreenStack } from './ScreenStack.tsx'
export { AI_PLATFORM_ENABLED, isAiPlatformPath, PHONE_AUTH_ENABLED } from './switches.ts'
