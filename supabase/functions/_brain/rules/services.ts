// What pages and functions tell each other about people's own servers and databases.

export type ServerConnection = {
  id: string
  name: string
  host: string
  port: number
  username: string
  authType: 'password' | 'private_key'
  /** Where the next command begins. */
  workingDirectory: string
}

export type ServerConnectionInput = Omit<ServerConnection, 'id' | 'workingDirectory'> & {
  /** Without one it is a server of one's own. */
  projectId?: string
  connectionId?: string
  credential: string
  passphrase?: string
  expectedFingerprint: string
}

/** The key by which a server is known again, as its hosting shows it, too. */
export type ServerFingerprint = { host: string; port: number; fingerprint: string }

export type PreparedServerCommand = {
  confirmationToken: string
  risk: 'dangerous' | 'elevated' | 'ordinary'
  command: string
  reason: string
  connection: ServerConnection
}

export type ServerCommandResult = {
  /** "uncertain": it was begun, and nobody saw its end. */
  status: 'succeeded' | 'failed' | 'uncertain'
  stdout: string
  stderr: string
  exitCode: number | null
  truncated: boolean
  command: string
  workingDirectory: string
  connection: ServerConnection
}

export type DatabaseOverview = {
  database: string
  tables: {
    name: string
    columns?: string[]
    total?: number
    statuses?: { status: string; count: number }[]
  }[]
  /** Each record as its fields in their order. */
  rows?: [field: string, value: string | null][][]
}
