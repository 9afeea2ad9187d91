export { hrefOf, type Params } from './href.ts'
export {
  createRouter,
  Navigation,
  usePath,
  useRouter,
  useScreenParams,
  type AppRouter,
} from './Navigation.tsx'
export { createRouteTable, type LoadScreen, type RouteTable } from './routeTable.tsx'
export { ScreenStack } from './ScreenStack.tsx'
export { AI_PLATFORM_ENABLED, isAiPlatformPath, PHONE_AUTH_ENABLED } from './switches.ts'
