import { inLanes } from '../../lib/work/inLanes.ts'
import { fromBase64, toBase64 } from '../../messaging/crypto/index.ts'
import type { DeviceIdentityStore } from '../../messaging/device/index.ts'
import type { ConversationKeys } from '../../messaging/keys/index.ts'
import { statusOf } from '../../service/errors.ts'
import type { TextStore } from '../../service/surroundings.ts'
import { UnreachableError } from '../failures.ts'
import type { AccountService, PasswordLoginTokens } from '../service.ts'
import { createKeptKeys } from './keptKeys.ts'
import type { KeyOwners } from './keyOwners.ts'
import { createBackupKey, deriveBackupKey, signInSecret } from './passwordKeys.ts'
import { isSupported, openKeys, sealKeys, type BackupRow, type ProfileKeys } from './sealedKeys.ts'

const ATTEMPTS = 5
/** Until the backup is written, its new password opens nothing on another computer. */
const GATHER_MS = 10_000
const ASK_AGAIN_MS = 1_500
const LANES = 4
const UNSUPPORTED = 'Формат резервной копии ключей не поддерживается'

type OpenedBackup = {
  keys: ProfileKeys
  key: string
  /** The password was changed and the backup never followed. */
  behind: boolean
}

export type KeyBackup = ReturnType<typeof createKeyBackup>

/**
 * One sealed copy of a person's keys at the service, which the password opens on any computer. Several computers
 * write it: each adds what it knows and takes nothing away.
 */
export function createKeyBackup({
  service,
  secure,
  identity,
  keys,
  owners,
  now,
}: {
  service: AccountService
  secure: TextStore
  identity: Pick<DeviceIdentityStore, 'getOrCreateDeviceIdentity' | 'setDeviceIdentity'>
  keys: ConversationKeys
  owners: KeyOwners
  now: () => number
}) {
  const keptKeys = createKeptKeys({ secure })
  let last: Promise<unknown> = Promise.resolve()

  function inTurn<T>(work: () => Promise<T>): Promise<T> {
    const run = last.then(work, work)
    last = run.catch(() => {})
    return run
  }

  async function openWithKept(userId: string, row: BackupRow) {
    const { kept, next } = await keptKeys.of(userId)
    for (const key of [kept, next?.key, ...(next?.earlier ?? [])]) {
      const opened = key && (await openKeys(userId, row, key))
      if (opened) return { keys: opened, key }
    }
    return undefined
  }

  async function ownIdentity() {
    const { privateKey, publicKey } = await identity.getOrCreateDeviceIdentity()
    return { privateKey: toBase64(privateKey), publicKey: toBase64(publicKey) }
  }

  /**
   * A backup that can't be opened is about to go, and its keys with it. Others may still have them: what they hand
   * over is waited for, though not for long.
   */
  async function gather(userId: string, conversationIds: Iterable<string>) {
    const missing = new Set(conversationIds)
    const end = performance.now() + GATHER_MS
    while (missing.size && performance.now() < end) {
      await inLanes([...missing], LANES, async (id) => {
        if (performance.now() > end) return
        if (await keys.resolveConversationKey(id, userId).catch(() => null)) missing.delete(id)
      })
      if (missing.size) await new Promise((resolve) => void setTimeout(resolve, ASK_AGAIN_MS))
    }
  }

  /** Everything that the backup held and that this computer can add. A key that comes later brings its own write. */
  async function collect(
    userId: string,
    before: ProfileKeys | undefined,
    isLost: boolean,
  ): Promise<ProfileKeys> {
    const conversations = new Map(before?.conversations)
    const active = await keys.loadActiveConversationIds(userId)
    if (isLost) await gather(userId, active)
    await owners.add(userId, active)
    const [own, stored] = await Promise.all([owners.of(userId), keys.listStoredConversationKeyIds()])

    const resolve = async (id: string) => {
      const key = await keys.sendingKey(id, userId).catch(() => null)
      return key && toBase64(key)
    }
    for (const id of stored) {
      if (!own.has(id)) continue
      let key = await resolve(id)
      const other = conversations.get(id)
      // Two people may have begun a chat at once, each with a key of their own: the service knows whose counts.
      if (key && other && other !== key && (await keys.adoptConversationKeyCopy(id, userId)))
        key = await resolve(id)
      if (key) conversations.set(id, key)
    }
    return { identity: before?.identity ?? (await ownIdentity()), conversations }
  }

  /** Whoever reads that their change failed may leave it at that, and yet no other computer could open the backup. */
  async function settleTried(userId: string) {
    const tried = await keptKeys.tried(userId)
    if (!tried) return
    const isTaken = await service.signInBySecret(tried.handle, tried.secret).catch((error: unknown) => {
      if (error instanceof UnreachableError || statusOf(error) === 429) throw error // asked again later
    })
    await (isTaken ? keptKeys.setNext(userId, tried.key) : keptKeys.forgetTried(userId))
  }

  async function write(userId: string): Promise<number> {
    await settleTried(userId)
    for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
      const { kept, next } = await keptKeys.of(userId)
      if (!kept && !next) return 0
      const row = await service.backup(userId)
      if (row && !isSupported(row)) throw new Error(UNSUPPORTED)
      const before = row && (await openWithKept(userId, row))
      if (row && !before && kept) {
        // The password was changed on another computer: only who knows the new one may write now.
        await keptKeys.forget(userId)
        if (next) throw new Error('key_backup_replaced')
        return 0
      }
      if (!next && !row) return 0

      const all = await collect(userId, before?.keys, !!row && !before)
      const count = all.conversations.size
      if (!next && before && sameConversations(all, before.keys)) return count
      const key = next ?? { key: kept!, salt: row!.salt, iterations: row!.kdf_iterations }
      const sealed = await sealKeys(userId, all, key, new Date(now()).toISOString())
      if (await service.replaceBackup(userId, sealed, row)) {
        if (next) await keptKeys.set(userId, next.key)
        return count
      }
    }
    throw new Error('key_backup_busy')
  }

  return {
    /** Before the service is asked to take a new password: its answer may get lost. */
    tryPassword: ({ id, handle }: { id: string; handle: string }, password: string) =>
      inTurn(async () => {
        const [key, secret] = await Promise.all([createBackupKey(password), signInSecret(password)])
        await keptKeys.setTried(id, { key, handle, secret })
      }),

    /** From now on the backup belongs under this password; `write` brings it there, now or at a later start. */
    usePassword: (userId: string, password: string) =>
      inTurn(async () => keptKeys.setNext(userId, await createBackupKey(password))),

    /** Adds what the backup lacks. Gives the number of conversations in it; does nothing without a kept key. */
    write: (userId: string) => inTurn(() => write(userId)),

    /** For somebody who isn't signed in yet: changes nothing. */
    async open(tokens: PasswordLoginTokens, password: string): Promise<OpenedBackup> {
      const { userId } = tokens
      const row = await service.backup(userId, tokens)
      if (!row) throw new Error('У этого профиля ещё нет резервной копии ключей')
      if (!isSupported(row)) throw new Error(UNSUPPORTED)
      const { key } = await deriveBackupKey(password, row.salt, row.kdf_iterations)
      const opened = await openKeys(userId, row, key)
      if (opened) return { keys: opened, key, behind: false }
      const old = await openWithKept(userId, row)
      if (!old) throw new Error('Не удалось расшифровать ключи профиля. Проверьте пароль')
      return { ...old, behind: true }
    },

    /** Makes an opened backup's keys this computer's own. */
    restore: (userId: string, { keys: { identity: own, conversations }, key }: OpenedBackup) =>
      inTurn(async () => {
        await identity.setDeviceIdentity({ privateKey: fromBase64(own.privateKey) })
        await owners.add(userId, conversations.keys())
        await Promise.all(
          [...conversations].map(([id, stored]) => keys.storeConversationKey(id, fromBase64(stored))),
        )
        await keptKeys.set(userId, key)
      }),

    forget: (userId: string) => inTurn(() => keptKeys.forget(userId)),
  }
}

function sameConversations(a: ProfileKeys, b: ProfileKeys): boolean {
  if (a.conversations.size !== b.conversations.size) return false
  return [...a.conversations].every(([id, key]) => b.conversations.get(id) === key)
}
