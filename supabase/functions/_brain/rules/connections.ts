/** Services that a project can connect, in the order in which people see them. */
export const CONNECTION_TYPES = [
  'ssh-server',
  'meta-ads',
  'revenuecat',
  'app-store-connect',
  'google-play-console',
  'google-ads',
  'google-analytics',
  'instagram',
  'tiktok',
  'threads',
  'pinterest',
  'twitter',
  'reddit',
  'google-drive',
  'gmail',
  'stripe',
  'subscription-backend',
  'github-repository',
  'supabase-project',
  'browser-session',
] as const

type ConnectionType = (typeof CONNECTION_TYPES)[number]

/** The ones that can be opened so far. The others refuse, and their pages say so before anybody types a secret. */
export const OPENED_CONNECTION_TYPES = [
  'ssh-server',
  'subscription-backend',
  'github-repository',
] as const satisfies readonly ConnectionType[]

export const isOpenedConnection = (type: string) => OPENED_CONNECTION_TYPES.some((opened) => opened === type)

/** There for all rooms of a project: people ask about what they hold at any time. The others are for plans that need them. */
export const SHARED_CONNECTION_TYPES = [
  'ssh-server',
  'subscription-backend',
] as const satisfies readonly ConnectionType[]
