/** What the shipped interface leaves out. */
export const AI_PLATFORM_ENABLED: boolean = false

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
