/*
 * Lists the workspace links and tells by prefix which of them a path belongs to, so one link can
 * stand for several sections.
 */
import { folderOpenOutline, sparklesOutline, statsChartOutline, storefrontOutline } from 'ionicons/icons'

export const workspaceLinks = [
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

/**
 * A bare prefix test: '/projects/7' counts as inside '/projects'. The slash at the end of
 * '/rooms/' matters, as '/rooms' alone does not match it.
 */
export const isInside = (link: (typeof workspaceLinks)[number], path: string) =>
  link.covers.some((start) => path.startsWith(start))
