import type { CloudMethods } from '../contract.ts'
import { type Method, type MethodsOf, read } from '../method.ts'
import { channels } from './channels.ts'
import { chats } from './chats.ts'
import { directory } from './directory.ts'
import { files } from './files.ts'
import { members } from './members.ts'
import { messages } from './messages.ts'

const service: MethodsOf<'capabilities'> = {
  // hides bots and channels in the page until all of them answer
  capabilities: read(async () => ({ enabled: false })),
}

/** What a signed-in person can ask for, by name. */
export const methods: Partial<Record<keyof CloudMethods, Method<unknown>>> = {
  ...service,
  ...chats,
  ...messages,
  ...files,
  ...directory,
  ...channels,
  ...members,
}
