import type { Platform } from '../../_platform/platform.ts'
import { type Server, signIn } from '../ssh/client.ts'
import type { Access, Database } from './database.ts'
import { openDatabase } from './open.ts'

const SEARCH_MS = 20_000
const MOST_FILES = 20
const MOST_TRIES = 5

const FILES = `find "$HOME" /var/www /srv /opt /home -maxdepth 5 -name node_modules -prune -o -name '.env' -type f -readable -print 2>/dev/null | head -n ${MOST_FILES} | while IFS= read -r file; do printf '\\0'; cat "$file"; done`

/** People name only the server: how its programs reach their database stands in their own settings. */
export async function findDatabase(
  platform: Platform,
  server: Server,
): Promise<{ access: Access; database: Database } | undefined> {
  const shell = await signIn(platform, server)
  const { stdout } = await shell.run(FILES, AbortSignal.timeout(SEARCH_MS)).finally(shell.close)
  const found = stdout.text.split('\0').flatMap((file) => accessIn(file) ?? [])
  for (const access of found.slice(0, MOST_TRIES).map((one) => ({ ...one, through: server }))) {
    const database = await openDatabase(platform, access).catch(() => undefined)
    if (database) return { access, database }
  }
  return undefined
}

/** Reads the settings of a program, by the names that most of them use. */
export function accessIn(file: string): Access | undefined {
  const settings = new Map(
    Array.from(
      file.matchAll(/^\s*(?:export\s+)?(\w+)\s*=\s*(?:"([^"\n]*)"|'([^'\n]*)'|([^#\n]*))/gm),
      (line) => [line[1], (line[2] ?? line[3] ?? line[4]).trim()],
    ),
  )
  const first = (...names: string[]) => names.map((name) => settings.get(name)).find(Boolean)
  const url = URL.parse(first('DATABASE_URL', 'MYSQL_URL', 'DB_URL') ?? '')
  if (url && /^(mysql|mariadb):$/.test(url.protocol)) {
    return {
      engine: 'mysql',
      host: url.hostname,
      port: Number(url.port || 3306),
      username: decodeURIComponent(url.username),
      password: decodeURIComponent(url.password),
      database: decodeURIComponent(url.pathname.slice(1)),
    }
  }
  const username = first('DB_USERNAME', 'DB_USER', 'MYSQL_USER')
  const kind = first('DB_CONNECTION', 'DB_DRIVER') ?? 'mysql'
  if (!username || !/^(mysql|mariadb)/.test(kind)) return undefined
  return {
    engine: 'mysql',
    host: first('DB_HOST', 'MYSQL_HOST') ?? '127.0.0.1',
    port: Number(first('DB_PORT', 'MYSQL_PORT') ?? 3306),
    username,
    password: first('DB_PASSWORD', 'DB_PASS', 'MYSQL_PASSWORD') ?? '',
    database: first('DB_DATABASE', 'DB_NAME', 'MYSQL_DATABASE') ?? '',
  }
}
