import { databaseRead, databaseShow } from './database.ts'
import { browserSubmit, serverCommand } from './proposals.ts'
import { repositoryCommit, repositoryRead } from './repository.ts'
import { imageGenerate } from './imageGenerate.ts'
import type { BrainTool } from './tool.ts'
import { webRead } from './webRead.ts'

/** By the key under which the database knows what each may touch. */
export const tools: Record<string, BrainTool> = {
  'web.read': webRead,
  'image.generate': imageGenerate,
  'database.read': databaseRead,
  'database.show': databaseShow,
  'server.command': serverCommand,
  'repository.read': repositoryRead,
  'repository.commit': repositoryCommit,
  'browser.submit': browserSubmit,
}

/** Models know names without dots alone. */
export const nameOf = (key: string) => key.replaceAll('.', '_')
export const keyOf = (name: string) => Object.keys(tools).find((key) => nameOf(key) === name)
export { ToolFailure } from './tool.ts'
export { words } from './words.ts'
