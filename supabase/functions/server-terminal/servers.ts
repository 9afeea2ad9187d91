/*
 * Lists, saves, removes and opens SSH servers for one person, on top of the general connections
 * store. A server has one place, a project or an owner, and that place decides which check applies
 * before anything is read or changed. Saving first signs in and runs a trial command, so a server
 * that fails either is not stored. Commands get their server from `toUse`, which joins the public
 * settings with the secrets, and report a changed folder through `moved`.
 */
import type { ServerConnection } from '../_brain/rules/services.ts'
import { type Body, Refusal, text } from '../_platform/function.ts'
import type { Platform } from '../_platform/platform.ts'
import { createConnections, isNameTaken, type Place, type Settings } from '../_services/connections.ts'
import { managesProject, requireInRoom } from '../_services/rights.ts'
import { type Server, signIn } from '../_services/ssh/client.ts'
import { runIn } from '../_services/ssh/command.ts'
import { addressIn, signOf, told } from './input.ts'

/**
 * Limits the trial command in `save`; the signal is not passed to the sign-in before it.
 */
const TRIAL_MS = 15_000

/**
 * What a client may see of a server: the secrets are not part of it. Settings are kept as strings,
 * so the port `"22"` turns back into 22 here.
 */
const shown = ({ id, settings }: { id: string; settings: Settings }): ServerConnection => ({
  id,
  name: settings['name'],
  host: settings['host'],
  port: Number(settings['port']),
  username: settings['username'],
  authType: settings['authType'] as ServerConnection['authType'],
  workingDirectory: settings['workingDirectory'],
})

/** The servers of a project and of one's own, for one person. */
export function createServers(platform: Platform, me: string) {
  const connections = createConnections(platform)

  // Checks projects only. A personal place passes untouched, so whoever gets one from `find` must
  // compare the owner with `me`.
  async function require(place: Place) {
    if ('project' in place && !(await managesProject(platform, me, place.project))) {
      throw new Refusal(403, 'Серверами проекта управляют его владелец и администраторы.')
    }
  }

  // An id of another type of connection gets the same 404 as an unknown one. No rights are checked
  // here; that is left to the callers.
  async function find(id: string) {
    const found = await connections.find(id)
    if (found?.connection_type !== 'ssh-server') throw new Refusal(404, 'Этого сервера больше нет.')
    // The project wins: `owner_id` is read only when there is none.
    const place: Place = found.project_id ? { project: found.project_id } : { owner: found.owner_id! }
    return { found, place }
  }

  return {
    async list(project?: string) {
      const place: Place = project ? { project } : { owner: me }
      await require(place)
      return (await connections.list(place, 'ssh-server')).map(shown)
    },

    /** Kept once somebody could sign in there. */
    async save(body: Body): Promise<ServerConnection> {
      const place: Place = body['projectId'] ? { project: text(body, 'projectId') } : { owner: me }
      // Comes before the sign-in, so someone who may not manage the project cannot start a
      // connection in its name.
      await require(place)
      const address = addressIn(body)
      const name = text(body, 'name').trim()
      const username = text(body, 'username').trim()
      if (!name || name.length > 80 || !username || username.length > 100) {
        throw new Refusal(400, 'Укажите название сервера и имя пользователя.')
      }
      const sign = signOf(body)
      const fingerprint = text(body, 'expectedFingerprint')
      // The fingerprint given here is the one stored below, so later sign-ins are held to the same
      // key as this one.
      const shell = await signIn(platform, { ...address, username, sign, fingerprint }).catch(told)
      // `:` does nothing and exits with 0. It shows that the account can run commands and yields
      // the folder where it starts; the shell is closed even when the trial fails.
      const trial = await runIn(shell, '', ':', AbortSignal.timeout(TRIAL_MS)).finally(shell.close)
      if (trial.exitCode !== 0 || !trial.folder) {
        throw new Refusal(400, 'Вход удался, но сервер не выполняет команды.')
      }
      // Built afresh on each save: saving an existing server again sets its folder back to the one
      // the trial found.
      const settings: Settings = {
        name,
        host: address.host,
        port: String(address.port),
        username,
        authType: 'password' in sign ? 'password' : 'private_key',
        workingDirectory: trial.folder,
      }
      // Without a `connectionId` the id is undefined. The sign and the fingerprint go in as
      // `secrets`, apart from the settings that `shown` reads.
      const saved = await connections
        .save(place, {
          id: body['connectionId'] ? text(body, 'connectionId') : undefined,
          person: me,
          type: 'ssh-server',
          name: `SSH · ${name}`,
          settings,
          secrets: { sign, fingerprint },
        })
        .catch((error: unknown) => {
          // Only a taken name becomes a 409; other errors go on as they are.
          throw isNameTaken(error) ? new Refusal(409, 'Сервер с таким названием уже есть.') : error
        })
      if (!saved) throw new Refusal(404, 'Этого сервера больше нет.')
      await connections.giveToRooms(saved.id, me)
      return shown({ id: saved.id, settings })
    },

    async remove(id: string) {
      const { place } = await find(id)
      // Somebody else's personal server is answered like a missing one, which does not reveal that
      // it exists.
      if ('owner' in place && place.owner !== me) throw new Refusal(404, 'Этого сервера больше нет.')
      await require(place)
      await connections.disconnect(id)
    },

    /** For a command: in a room by its rules, elsewhere by whoever manages the server. */
    async toUse(id: string, room?: string): Promise<{ connection: ServerConnection; server: Server }> {
      const { found, place } = await find(id)
      // With a room, `requireInRoom` alone decides, and neither the owner nor the project's
      // management is checked here. An empty room counts as none.
      if (room) await requireInRoom(platform, me, { room, tool: 'server.command', connection: id })
      else if ('project' in place) await require(place)
      else if (place.owner !== me) throw new Refusal(404, 'Этого сервера больше нет.')
      const connection = shown(found)
      const { host, port, username } = connection
      // Read last, once the checks above have passed.
      const secrets = await connections.secretsOf<Pick<Server, 'sign' | 'fingerprint'>>(id)
      return { connection, server: { host, port, username, ...secrets } }
    },

    // Called after a command has ended in another folder, say after `cd /srv`. It checks no rights
    // itself: `carryOut` has been through `toUse` by then.
    moved: (id: string, workingDirectory: string) => connections.note(id, { workingDirectory }),
  }
}
