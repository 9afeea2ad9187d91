import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { randomInt } from 'node:crypto'

// Below the ports that systems hand out by themselves, above those that browsers refuse.
const LOWEST = 20_000
const HIGHEST = 32_767

const freshPort = () => randomInt(LOWEST, HIGHEST + 1)

/**
 * The page's storage belongs to its origin, so the port is chosen once and remembered in the user data
 * folder. When another program holds it, this run makes do with another one and the memory stays.
 */
export async function listenOnOwnPort(directory: string, listen: (port: number) => Promise<void>) {
  const file = join(directory, 'page-port')
  const remembered = readPort(file)
  for (let port = remembered ?? freshPort(), tries = 0; ; port = freshPort(), tries++) {
    try {
      await listen(port)
      if (!remembered) rememberPort(file, port)
      return port
    } catch (error) {
      const taken = ['EADDRINUSE', 'EACCES'].includes((error as NodeJS.ErrnoException).code ?? '')
      if (!taken || tries === 20) throw error
    }
  }
}

function readPort(file: string) {
  try {
    const port = Number(readFileSync(file, 'utf8'))
    return Number.isInteger(port) && port >= LOWEST && port <= HIGHEST ? port : undefined
  } catch {
    return undefined
  }
}

function rememberPort(file: string, port: number) {
  try {
    writeFileSync(file, String(port))
  } catch {
    // The page works without; only what it stores is not found again.
  }
}
