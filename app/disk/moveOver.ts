import { rename } from 'node:fs/promises'
import { setTimeout as wait } from 'node:timers/promises'

/** Puts a finished file into the place of an older one. Windows refuses while a virus scanner reads either of them. */
export async function moveOver(draft: string, file: string) {
  for (let tries = 0; ; tries++) {
    try {
      return await rename(draft, file)
    } catch (error) {
      if (process.platform !== 'win32' || tries === 20) throw error
      await wait(50)
    }
  }
}
