import type { SignInOutcome } from '../_brain/rules/signIn.ts'
import { answering, type Body, identify, Refusal, serving, text } from '../_platform/function.ts'
import { createErrands } from '../_services/errands.ts'
import { createGithub } from '../_services/repositories/github.ts'
import { countTrial, managesProject } from '../_services/rights.ts'
import { comeBack, returnTo, type SignIn } from './comeBack.ts'

/**
 * Repositories are connected by signing in at their host, in the browser. It comes back to this very function, and the
 * page that has opened it asks here until it is done: nothing has to find its way into the app.
 */
export default serving((request, platform) =>
  request.method === 'GET' ? comeBack(request, platform) : ask(request, platform),
)

const ask = answering(async (call, request) => {
  const { body, platform } = call
  const caller = await identify(call, request)
  const errands = createErrands(platform)
  if (body['action'] === 'status') {
    const outcome = await errands.outcome<SignInOutcome>(text(body, 'state'), caller.id, 'sign-in')
    return outcome ?? { status: 'pending' }
  }
  if (body['action'] !== 'start') throw new Refusal(400, 'Запрос неполный.')

  const project = text(body, 'projectId')
  if (!(await managesProject(platform, caller.id, project))) throw new Refusal(403, 'Forbidden')
  if (body['connectionType'] !== 'github-repository') throw new Refusal(400, 'OAUTH_NOT_CONFIGURED')
  const github = createGithub(platform)
  const name = text(body, 'connectionName').trim().slice(0, 80)
  if (!name) throw new Refusal(400, 'Укажите название подключения.')
  const wish: SignIn = {
    person: caller.id,
    project,
    room: body['roomId'] ? text(body, 'roomId') : undefined,
    name,
    repository: repositoryIn((body['resourceHint'] ?? {}) as Body),
    address: platform.addressOf(request),
  }
  await countTrial(platform, caller.id)
  const state = await errands.keep(caller.id, 'sign-in', wish)
  return { authorizationUrl: github.signInAt(state, returnTo(platform)) }
})

/** People write "owner/name", or copy the whole address. */
function repositoryIn(hint: Body): string {
  const given = typeof hint['repository'] === 'string' ? hint['repository'].trim() : ''
  const [, name] = /^(?:https?:\/\/[^/]+\/)?([\w.-]+\/[\w.-]+?)(?:\.git)?\/?$/.exec(given) ?? []
  if (!name) throw new Refusal(400, 'GITHUB_REPOSITORY_SELECTION_REQUIRED')
  return name
}
