import type { SignInOutcome } from '../_brain/rules/signIn.ts'
import { refusalOf } from '../_platform/function.ts'
import type { Platform } from '../_platform/platform.ts'
import { createConnections, isNameTaken } from '../_services/connections.ts'
import { createErrands } from '../_services/errands.ts'
import type { Access } from '../_services/repositories/connected.ts'
import { createGithub } from '../_services/repositories/github.ts'

export type SignIn = {
  person: string
  project: string
  room: string | undefined
  name: string
  repository: string
  address: string
}

export const returnTo = ({ url }: Platform) => `${url}/functions/v1/ai-connection-oauth`

const words: Record<'success' | 'error', string> = {
  success: 'Репозиторий подключён. Вернитесь в Talvek.\nThe repository is connected. Go back to Talvek.',
  error: 'Подключить не удалось. Вернитесь в Talvek.\nThis did not work. Go back to Talvek.',
}

/** The browser of somebody who has let the service in, or not. */
export async function comeBack(request: Request, platform: Platform): Promise<Response> {
  const { searchParams: given } = new URL(request.url)
  const state = given.get('state') ?? ''
  const { status } = await createErrands(platform)
    .run<SignIn, SignInOutcome>(state, null, 'sign-in', async (wish) => {
      // a link that leads here may be sent to somebody else, whose repository it would then connect
      if (wish.address !== platform.addressOf(request))
        return { status: 'error', code: 'OAUTH_OTHER_COMPUTER' }
      if (!given.get('code')) return { status: 'error', code: 'OAUTH_CANCELLED' }
      return connect(platform, wish, given.get('code')!)
    })
    .catch((error: unknown) => {
      refusalOf(error) // a number that nobody has made, or an old one
      return { status: 'error' as const }
    })
  // hosted projects show pages of functions as plain text
  return new Response(words[status === 'success' ? 'success' : 'error'], {
    headers: { 'Content-Type': 'text/plain; charset=utf-8', 'Referrer-Policy': 'no-referrer' },
  })
}

async function connect(platform: Platform, wish: SignIn, code: string): Promise<SignInOutcome> {
  try {
    const github = createGithub(platform)
    const keys = await github.signIn(code, returnTo(platform))
    const { login, ...author } = await github.author(keys)
    const repository = await github.repository(wish.repository, keys)
    const connections = createConnections(platform)
    const place = { project: wish.project }
    const known = await connections.list(place, 'github-repository')
    const made = await connections.save(place, {
      // signing in again for the same repository renews its connection
      id: known.find(
        ({ settings }) => settings['repository'] === repository && settings['connectionName'] === wish.name,
      )?.id,
      person: wish.person,
      type: 'github-repository',
      name: `GitHub · ${wish.name}`,
      settings: { connectionName: wish.name, repository, accountLabel: login },
      secrets: { repository, keys, author } satisfies Access,
    })
    await connections.giveToRooms(made!.id, wish.person, wish.room)
    return { status: 'success' }
  } catch (error) {
    if (isNameTaken(error)) return { status: 'error', code: 'CONNECTION_NAME_EXISTS' }
    const { code, message, status } = refusalOf(error)
    return { status: 'error', code: status === 500 ? 'OAUTH_FAILED' : (code ?? message) }
  }
}
