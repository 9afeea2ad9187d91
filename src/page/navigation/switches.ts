// What the shipped interface leaves out. A build turns them on by settings of the same names (see `dev/build.ts`).
export const AI_PLATFORM_ENABLED: boolean = import.meta.env.VITE_TALVEK_AI_PLATFORM_ENABLED === '1'
export const PHONE_AUTH_ENABLED: boolean = import.meta.env.VITE_TALVEK_PHONE_AUTH_ENABLED === '1'

const aiPaths = [
  '/agents',
  '/ai-rooms',
  '/new-ai-room',
  '/projects',
  '/rooms',
  '/marketplace',
  '/creator',
  '/connections',
  '/browser-sessions',
  '/oauth',
  '/server-terminal',
]

export const isAiPlatformPath = (path: string) =>
  aiPaths.some((start) => path === start || path.startsWith(`${start}/`))
