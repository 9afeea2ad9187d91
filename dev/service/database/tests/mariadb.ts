import { execFileSync, spawn } from 'node:child_process'
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { freePort } from './postgres.ts'

/** No package brings this server along: it is there, or its tests have to wait for a machine that has it. */
export function hasMariadb() {
  try {
    execFileSync('mariadbd', ['--version'])
    return true
  } catch {
    return false
  }
}

/** A real server that begins with these statements. */
export async function startMariadb(statements: string[]) {
  const [port, directory] = await Promise.all([freePort(), mkdtemp(join(tmpdir(), 'talvek-'))])
  const at = ['--no-defaults', `--datadir=${directory}`, ...(process.getuid?.() === 0 ? ['--user=root'] : [])]
  execFileSync('mariadb-install-db', [...at, '--skip-test-db', '--auth-root-authentication-method=normal'])
  await writeFile(join(directory, 'first.sql'), statements.map((statement) => `${statement};\n`).join(''))
  const server = spawn('mariadbd', [
    ...at,
    `--port=${port}`,
    '--character-set-server=utf8mb4',
    '--bind-address=127.0.0.1',
    '--skip-name-resolve', // else whoever comes from this machine counts as nobody
    `--socket=${join(directory, 'socket')}`,
    `--init-file=${join(directory, 'first.sql')}`,
  ])
  const ended = new Promise((resolve) => server.on('exit', resolve))
  await new Promise<void>((resolve, reject) => {
    server.stderr.on('data', (text: Buffer) => text.includes('ready for connections') && resolve())
    server.on('exit', () => reject(new Error('MariaDB did not start.')))
  })
  return {
    port,
    async stop() {
      server.kill()
      await ended
      await rm(directory, { recursive: true })
    },
  }
}
