export type AiProject = {
  id: string
  name: string
  description: string
  roomIds: string[]
  agentIds: string[]
  connectionIds: string[]
  browserSessionIds: string[]
  isPersonal?: boolean
}

/** A kind of service that a project can connect. */
export type ConnectionCatalogEntry = {
  type: string
  name: string
  purpose: string
  status: 'available'
  authType: 'oauth' | 'api' | 'internal'
}

/** One that is "available" is yet to be connected. */
export type ProjectConnection = Omit<ConnectionCatalogEntry, 'status'> & {
  id: string
  projectId: string
  status: 'connected' | 'expired' | 'available'
}

export type BrowserSession = {
  id: string
  projectId: string
  name: string
  site: string
  status: 'active' | 'paused' | 'takeover_required' | 'expired'
  lastActiveAt: string
  assignedAgentIds: string[]
}
