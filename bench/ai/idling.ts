import { fork } from 'node:child_process'
import { once } from 'node:events'
import { fileURLToPath } from 'node:url'

const window = fileURLToPath(new URL('idleWindow.ts', import.meta.url))

/**
 * In cores: an open room with agents, beyond a group of people. Both are measured in the same minute: what else a
 * machine does meanwhile makes either dearer.
 */
export async function idleInRoom() {
  const windows = ['Agents', 'People'].map((title) => {
    const child = fork(window, [title])
    const end = once(child, 'exit').then(() => Promise.reject(new Error('A window has ended too soon.')))
    return { child, told: () => Promise.race([once(child, 'message'), end]) }
  })
  await Promise.all(windows.map(({ told }) => told()))
  for (const { child } of windows) child.send('now')
  const [[room], [group]] = await Promise.all(windows.map(({ told }) => told()))
  return (room as number) - (group as number)
}
