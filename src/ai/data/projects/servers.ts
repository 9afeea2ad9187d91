import type { AiDataFoundation } from '../foundation/index.ts'
import type {
  PreparedServerCommand,
  ServerCommandResult,
  ServerConnection,
  ServerConnectionInput,
  ServerFingerprint,
} from '../records/index.ts'

/** People's own servers. What opens one goes to the service once and is kept nowhere else. */
export function createServers({ askFunction }: AiDataFoundation) {
  async function ask<Reply>(action: string, body: object): Promise<Reply> {
    const reply = await askFunction('server-terminal', { action, ...body })
    if (!Object.keys(reply).length) throw new Error('Серверный терминал вернул пустой ответ')
    return reply as Reply
  }

  return {
    /** Without a project: those of one's own. */
    async listServerConnections(projectId?: string): Promise<ServerConnection[]> {
      const { connections } = await ask<{ connections?: unknown }>('list', { projectId })
      return Array.isArray(connections) ? connections : []
    },

    fingerprintServer: (host: string, port: number) => ask<ServerFingerprint>('fingerprint', { host, port }),

    async saveServerConnection(input: ServerConnectionInput): Promise<ServerConnection> {
      const { connection } = await ask<{ connection: ServerConnection }>('save', input)
      return connection
    },

    async deleteServerConnection(connectionId: string, projectId?: string): Promise<void> {
      await ask('delete', { connectionId, projectId })
    },

    /** The AI room in which the command was proposed, and the task that did. */
    prepareServerCommand: (connectionId: string, command: string, conversationId?: string, taskId?: string) =>
      ask<PreparedServerCommand>('prepare', { connectionId, command, conversationId, taskId }),

    executeServerCommand: (confirmationToken: string) =>
      ask<ServerCommandResult>('execute', { confirmationToken }),
  }
}
