/*
 * Routes plain addresses to files and to bots' methods. The path gives a room and a name, and the
 * room with the HTTP method decides who may ask: files go to people and bots, uploads under
 * "owner" to people, and "bot" to programs with a bot's token. Whoever asks is first turned into
 * an `Actor`, which the methods, uploads and downloads then work with.
 */
import { createAccounts } from '../_platform/accounts.ts'
import { identify, Refusal } from '../_platform/function.ts'
import type { Platform } from '../_platform/platform.ts'
import { inEnvelope } from '../_cloud/envelope.ts'
import { download } from '../_cloud/files/download.ts'
import { upload } from '../_cloud/files/upload.ts'
import { type Input, invalid, isInput } from '../_cloud/input.ts'
import type { Actor } from '../_cloud/method.ts'
import { botMethods } from '../_cloud/methods/index.ts'
import { isBotToken, programOf } from '../_cloud/tokens.ts'
import { nextUpdates, reachingBots } from '../_cloud/updates.ts'

const MOST_CHARACTERS = 1 << 20

/** What is asked by a plain address: files, and all that bots' own programs do. */
export default inEnvelope(
  async (request, platform) => {
    // hosted, the function's own name stands before it
    const [, room, name] = /\/v1\/(owner|files|bot)\/([^/]+)$/.exec(new URL(request.url).pathname) ?? []
    // HEAD is treated as GET: "HEAD /v1/files/abc" becomes "GET files" with the name "abc". A path
    // that doesn't match leaves "undefined" as the room and falls through to the 404.
    const asked = `${request.method.replace('HEAD', 'GET')} ${room}`
    if (asked === 'GET files') return download(platform, await callerOf(request, platform), name, request)
    if (asked === 'POST owner' && name === 'uploadFile')
      return upload(platform, await personOf(request, platform), request)
    if (asked === 'POST bot') return askedByProgram(name, request, platform)
    throw new Refusal(404, 'По этому адресу ничего нет.')
  },
  { trueStatus: true },
)

async function askedByProgram(name: string, request: Request, platform: Platform) {
  const bot = await programOf(platform.query, bearer(request))
  const me: Actor = { kind: 'bot', id: bot.id }
  if (name === 'uploadFile') return upload(platform, me, request)
  const params = await paramsOf(request)
  // Stands before the lookup because it needs the bot's row and the request itself, which methods
  // aren't given.
  if (name === 'updates') return nextUpdates(platform, bot, params, request)
  if (!Object.hasOwn(botMethods, name)) throw new Refusal(404, `Метода ${name} нет.`)
  const method = botMethods[name as keyof typeof botMethods]
  if (!method.changes) return method.run({ me, params, platform, query: platform.query })
  // Placed after the reading methods, so a paused bot can still call those.
  if (bot.status === 'paused') throw new Refusal(403, 'Бот приостановлен.')
  // The method gets the transaction's query; through `platform.query` its changes would land
  // outside it.
  return reachingBots(platform).transaction((query) => method.run({ me, params, platform, query }))
}

/**
 * The token alone tells a bot from a person, so it is looked at before either is identified.
 */
async function callerOf(request: Request, platform: Platform): Promise<Actor> {
  const token = bearer(request)
  return isBotToken(token)
    ? { kind: 'bot', id: (await programOf(platform.query, token)).id }
    : personOf(request, platform)
}

async function personOf(request: Request, platform: Platform): Promise<Actor> {
  const { id } = await identify({ platform, accounts: createAccounts(platform) }, request)
  return { kind: 'user', id }
}

/**
 * Without the header this is an empty string, not undefined; "bearer" is accepted in any case.
 */
const bearer = ({ headers }: Request) => headers.get('authorization')?.replace(/^Bearer /i, '') ?? ''

async function paramsOf({ body }: Request): Promise<Input> {
  // One decoder for the whole body: with `stream` it holds back a letter whose bytes are split
  // between two chunks.
  const decoder = new TextDecoder()
  let text = ''
  for await (const bytes of body ?? []) {
    // what is too much is let go by: whoever is still sending would miss the answer
    if (text.length <= MOST_CHARACTERS) text += decoder.decode(bytes, { stream: true })
  }
  // Counts UTF-16 units, not bytes, up to 1,048,576. Adding stops once that is passed, so `text`
  // outgrows the limit by no more than one chunk, however much is sent.
  if (text.length > MOST_CHARACTERS) throw new Refusal(413, 'Запрос слишком большой.', 'INVALID')
  const params: unknown = JSON.parse(text || '{}')
  if (!isInput(params)) throw invalid()
  return params
}
