import type { Platform } from '../../_platform/platform.ts'
import { numberOf } from '../../_platform/reach.ts'
import { signIn } from '../ssh/client.ts'
import { type Access, type Database, DatabaseFailure } from './database.ts'
import { openMysql } from './mysql.ts'
import { openPostgres } from './postgres.ts'

/** Fails as `DatabaseFailure`, or as `SshFailure` on the way there. */
export async function openDatabase(platform: Platform, access: Access): Promise<Database> {
  if (!access.through) {
    const host = await numberOf(platform, access.host).catch(() => {
      throw new DatabaseFailure('address')
    })
    return (access.engine === 'mysql' ? openMysql : openPostgres)({ ...access, host })
  }
  const shell = await signIn(platform, access.through)
  try {
    const database = await openMysql(access, () => shell.tunnel(access))
    return {
      ...database,
      close() {
        database.close()
        shell.close()
      },
    }
  } catch (error) {
    shell.close()
    throw error
  }
}
