import type { OPENED_CONNECTION_TYPES } from '../_brain/rules/connections.ts'
import {
  type Body,
  type Call,
  type Caller,
  forCallers,
  Refusal,
  tellingRefusals,
  text,
} from '../_platform/function.ts'
import { type ConnectionType, createConnections, isNameTaken } from '../_services/connections.ts'
import { inspectConnected } from '../_services/databases/connected.ts'
import { DatabaseFailure } from '../_services/databases/database.ts'
import { countTrial, isInProject, managesProject, requireInRoom } from '../_services/rights.ts'
import { SshFailure } from '../_services/ssh/client.ts'
import { type Tried, tryDatabase } from './databases.ts'

type Action = (call: Call & { caller: Caller }) => Promise<object>

type Trial = (platform: Call['platform'], given: Body) => Promise<Tried>
/** Servers and repositories have functions of their own. */
type Typed = Exclude<(typeof OPENED_CONNECTION_TYPES)[number], 'ssh-server' | 'github-repository'>

/** Services that are opened with what people type in. Each is kept only after it has let us in. */
const trials: Record<Typed, Trial> = {
  'subscription-backend': tryDatabase,
}

const gone = () => new Refusal(404, 'Этот сервис больше не подключён.')

async function find({ body, platform }: Call) {
  const found = await createConnections(platform).find(text(body, 'connectionId'))
  if (!found?.project_id || found.project_id !== body['projectId']) throw gone()
  return { ...found, project: found.project_id }
}

const actions: Record<string, Action> = {
  async details(call) {
    const { project, settings } = await find(call)
    if (!(await isInProject(call.platform, call.caller.id, project))) throw gone()
    return { credentials: settings }
  },

  connect: (call) => connect(call).catch(coded),

  disconnect: tellingRefusals(async (call: Call & { caller: Caller }) => {
    const { id, project } = await find(call)
    if (!(await managesProject(call.platform, call.caller.id, project))) {
      throw new Refusal(403, 'Отключать сервисы могут владелец и администраторы проекта.')
    }
    await createConnections(call.platform).disconnect(id)
    return { ok: true }
  }),

  async inspect({ body, caller, platform }) {
    const id = text(body, 'connectionId')
    const room = text(body, 'roomId')
    await requireInRoom(platform, caller.id, { room, tool: 'database.read', connection: id })
    const overview = await inspectConnected(platform, id, {
      kind: text(body, 'inspectionKind'),
      tableName: body['tableName'] ? text(body, 'tableName') : undefined,
      queryText: body['queryText'] ? text(body, 'queryText') : undefined,
    })
    return { overview }
  },
}

async function connect({ body, caller, platform }: Call & { caller: Caller }) {
  const project = text(body, 'projectId')
  if (!(await managesProject(platform, caller.id, project))) throw new Refusal(403, 'Forbidden')
  await countTrial(platform, caller.id)
  const type = text(body, 'connectionType') as ConnectionType
  const trial = Object.hasOwn(trials, type) ? trials[type as Typed] : undefined
  if (!trial) throw new Refusal(400, 'Этот сервис пока не подключается.')
  const name = text(body, 'connectionName').trim()
  if (!name || name.length > 80) throw new Refusal(400, 'Укажите название подключения.')

  const { label, settings, secrets } = await trial(platform, (body['credentials'] ?? {}) as Body)
  const connections = createConnections(platform)
  const connection = await connections.save(
    { project },
    {
      id: body['connectionId'] ? text(body, 'connectionId') : undefined,
      person: caller.id,
      type,
      name: `${label} · ${name}`,
      settings: { ...settings, connectionName: name },
      secrets,
    },
  )
  if (!connection) throw gone()
  const from = body['roomId'] ? text(body, 'roomId') : undefined
  await connections.giveToRooms(connection.id, caller.id, from)
  return { connection }
}

/** The page has a sentence for each of these codes, and finds them in the text. */
function coded(error: unknown): never {
  if (isNameTaken(error)) throw new Refusal(409, 'CONNECTION_NAME_EXISTS')
  if (error instanceof SshFailure) throw new Refusal(400, `SSH_${error.reason.toUpperCase()}`)
  if (error instanceof DatabaseFailure) {
    const codes: Partial<Record<DatabaseFailure['reason'], string>> = {
      address: 'DATABASE_HOST_INVALID',
      rejected: 'PROVIDER_REJECTED_DATABASE',
    }
    throw new Refusal(400, codes[error.reason] ?? `DATABASE_${error.reason.toUpperCase()}`)
  }
  throw error instanceof Refusal && error.code ? new Refusal(error.status, error.code) : error
}

/** The services of a project, and a look into its databases. */
export default forCallers(async (call) => {
  const name = text(call.body, 'action')
  if (!Object.hasOwn(actions, name)) throw new Refusal(400, 'Запрос неполный.')
  return actions[name](call)
})
