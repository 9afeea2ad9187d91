import { folderOpenOutline, sparklesOutline, statsChartOutline, storefrontOutline } from 'ionicons/icons'
import { AI_PLATFORM_ENABLED } from '../../../page/navigation/index.ts'

const links = [
  {
    id: 'projects',
    label: 'aiPlatform.profile.projects',
    icon: folderOpenOutline,
    href: '/projects',
    covers: ['/projects', '/rooms/'],
  },
  {
    id: 'agents',
    label: 'aiPlatform.profile.agents',
    icon: sparklesOutline,
    href: '/agents',
    covers: ['/agents', '/ai-rooms'],
  },
  {
    id: 'marketplace',
    label: 'aiPlatform.profile.marketplace',
    icon: storefrontOutline,
    href: '/marketplace',
    covers: ['/marketplace'],
  },
  {
    id: 'creator',
    label: 'aiPlatform.profile.creator',
    icon: statsChartOutline,
    href: '/creator',
    covers: ['/creator'],
  },
] as const

type WorkspaceLink = (typeof links)[number]

export const workspaceLinks: readonly WorkspaceLink[] = AI_PLATFORM_ENABLED ? links : []

export const isInside = (link: WorkspaceLink, path: string) =>
  link.covers.some((start) => path.startsWith(start))
