import { homedir } from 'node:os'
import { join } from 'node:path'
import { startService } from './index.ts'

// Starts the service alone and says in one line how it is reached.

const { env, platform } = process

function dataFolder() {
  if (env['TALVEK_SERVICE_DATA']) return env['TALVEK_SERVICE_DATA']
  const base =
    platform === 'darwin'
      ? join(homedir(), 'Library', 'Application Support')
      : platform === 'win32'
        ? (env['APPDATA'] ?? join(homedir(), 'AppData', 'Roaming'))
        : (env['XDG_CONFIG_HOME'] ?? join(homedir(), '.config'))
  return join(base, 'Talvek Service')
}

try {
  const service = await startService({
    directory: dataFolder(),
    databaseUrl: env['DATABASE_URL'],
    port: Number(env['TALVEK_SERVICE_PORT'] ?? 54880),
    say: console.log,
  })
  console.log(`TALVEK_SERVICE=${JSON.stringify({ url: service.url, publicKey: service.publicKey })}`)

  let ending = false
  const end = () => {
    if (ending) return
    ending = true
    service.close().then(
      () => process.exit(0),
      (error) => {
        console.error(error)
        process.exit(1)
      },
    )
  }
  process.on('SIGTERM', end)
  process.on('SIGINT', end)
  process.on('SIGHUP', end)
  // a parent process that ends, or says so, takes the service with it
  process.on('disconnect', end)
  process.on('message', (message) => message === 'stop' && end())
  // a terminal would put a service in the background to sleep for reading it
  if (!process.stdin.isTTY) process.stdin.on('data', (text) => text.toString().trim() === 'stop' && end())
} catch (error) {
  const { code, message } = error as NodeJS.ErrnoException
  console.error(
    code === 'EADDRINUSE'
      ? `${message}. Set TALVEK_SERVICE_PORT to a port that is free.`
      : (message ?? error),
  )
  process.exit(1)
}
