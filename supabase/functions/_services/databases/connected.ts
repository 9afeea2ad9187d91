import type { DatabaseOverview } from '../../_brain/rules/services.ts'
import { Refusal } from '../../_platform/function.ts'
import type { Platform } from '../../_platform/platform.ts'
import { createConnections } from '../connections.ts'
import { SshFailure } from '../ssh/client.ts'
import { type Access, DatabaseFailure } from './database.ts'
import { inspect, type Inspection } from './inspect.ts'
import { openDatabase } from './open.ts'

/** Looks into a database that somebody has connected. Whoever calls has checked who may. */
export async function inspectConnected(
  platform: Platform,
  id: string,
  inspection: Inspection,
): Promise<DatabaseOverview> {
  const connections = createConnections(platform)
  const access = await connections.secretsOf<Access>(id)
  try {
    const database = await openDatabase(platform, access)
    try {
      return await inspect(database, inspection)
    } finally {
      database.close()
    }
  } catch (error) {
    if (error instanceof DatabaseFailure && error.reason === 'slow') {
      throw new Refusal(400, 'База отвечает слишком долго. Спросите об одной таблице.')
    }
    if (error instanceof DatabaseFailure && error.reason === 'rejected') {
      await connections.expire(id)
      throw new Refusal(400, 'База больше не принимает этот вход. Подключите её заново.')
    }
    if (error instanceof DatabaseFailure || error instanceof SshFailure) {
      throw new Refusal(400, 'База сейчас не отвечает. Повторите позже.')
    }
    throw error
  }
}
