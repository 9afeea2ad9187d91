import type { BotMethods, CloudMethods } from '../contract.ts'
import { type Method, type MethodsOf, read } from '../method.ts'
import { bots } from './bots.ts'
import { channels } from './channels.ts'
import { chats } from './chats.ts'
import { directory } from './directory.ts'
import { files } from './files.ts'
import { master } from './master.ts'
import { members } from './members.ts'
import { messages } from './messages.ts'
import { program } from './program.ts'

const service: MethodsOf<'capabilities'> = {
  // the page shows bots and channels only where this says so
  capabilities: read(async () => ({ enabled: true })),
}

/** What a signed-in person can ask for, by name. */
export const methods: Record<keyof CloudMethods, Method<unknown>> = {
  ...service,
  ...chats,
  ...messages,
  ...files,
  ...directory,
  ...channels,
  ...members,
  ...bots,
  ...master,
}

/** What a bot's program can ask for. Waiting for updates is no method like the others. */
export const botMethods: Record<Exclude<keyof BotMethods, 'updates'>, Method<unknown>> = {
  ...program,
  ...files,
  sendMessage: messages.sendMessage,
  sendMediaGroup: messages.sendMediaGroup,
  editMessageText: messages.editMessageText,
  editMessageCaption: messages.editMessageCaption,
  deleteMessage: messages.deleteMessage,
}
