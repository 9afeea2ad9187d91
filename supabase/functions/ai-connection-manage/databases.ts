import { type Body, Refusal } from '../_platform/function.ts'
import type { Platform } from '../_platform/platform.ts'
import type { Settings } from '../_services/connections.ts'
import type { Access, Database } from '../_services/databases/database.ts'
import { findDatabase } from '../_services/databases/onServer.ts'
import { openDatabase } from '../_services/databases/open.ts'
import { readFingerprint, type Server } from '../_services/ssh/client.ts'

/** How a service is to be kept, once it has let us in. */
export type Tried = { label: string; settings: Settings; secrets: object }

const providers: Record<string, (platform: Platform, given: Body) => Promise<Tried>> = {
  mysql: (platform, given) => direct(platform, given, 'mysql', 3306),
  postgres: (platform, given) => direct(platform, given, 'postgres', 5432),
  mysql_ssh: onServer,
}

export async function tryDatabase(platform: Platform, given: Body): Promise<Tried> {
  const name = field(given, 'databaseProvider')
  if (!Object.hasOwn(providers, name)) throw new Refusal(400, 'К такой базе сервис пока не подключается.')
  return providers[name](platform, given)
}

async function direct(platform: Platform, given: Body, engine: Access['engine'], usualPort: number) {
  const access: Access = {
    engine,
    host: hostIn(field(given, 'databaseHost')),
    port: portIn(field(given, 'databasePort'), usualPort, 'DATABASE_PORT_INVALID'),
    username: field(given, 'databaseUsername'),
    password: field(given, 'databasePassword'),
    database: field(given, 'databaseName'),
  }
  if (engine === 'postgres' && !access.database) throw new Refusal(400, 'DATABASE_NAME_REQUIRED')
  const settings = { databaseProvider: engine, databaseLabel: field(given, 'databaseLabel') }
  return kept(access, await openDatabase(platform, access), settings)
}

async function onServer(platform: Platform, given: Body) {
  const address = {
    host: hostIn(field(given, 'sshHost')),
    port: portIn(field(given, 'sshPort'), 22, 'SSH_PORT_INVALID'),
  }
  const server: Server = {
    ...address,
    username: field(given, 'sshUsername'),
    sign: { password: field(given, 'sshPassword') },
    // nobody is asked about it here: the machine that answers now is the one from then on
    fingerprint: await readFingerprint(platform, address),
  }
  const found = await findDatabase(platform, server)
  if (!found) throw new Refusal(400, 'SSH_ENV_NOT_FOUND')
  return kept(found.access, found.database, {
    databaseProvider: 'mysql_ssh',
    sshHost: server.host,
    sshPort: String(server.port),
    sshUsername: server.username,
  })
}

function kept(access: Access, database: Database, settings: Settings): Tried {
  const { name: databaseName } = database
  database.close()
  return {
    label: access.engine === 'mysql' ? 'MySQL' : 'PostgreSQL',
    settings: {
      ...settings,
      databaseHost: access.host,
      databasePort: String(access.port),
      databaseName,
      databaseUsername: access.username,
    },
    secrets: { ...access, database: databaseName } satisfies Access,
  }
}

function field(given: Body, name: string): string {
  const value = given[name] ?? ''
  if (typeof value !== 'string' || value.length > 4000) throw new Refusal(400, 'Запрос неполный.')
  return /password/i.test(name) ? value : value.trim()
}

/** Some know their server only by the address of its web page. */
const hostIn = (address: string) => (/^https?:/i.test(address) ? URL.parse(address)?.hostname : address) ?? ''

function portIn(text: string, usual: number, code: string): number {
  const port = text ? Number(text) : usual
  if (!Number.isInteger(port) || port < 1 || port > 65535) throw new Refusal(400, code)
  return port
}
