import { constants } from 'node:fs'
import { copyFile, mkdir, open, readFile, rename, rm } from 'node:fs/promises'
import { dirname } from 'node:path'
import type { SafeStorage } from 'electron'
import { moveOver } from '../disk/moveOver.ts'

type Encryption = Pick<SafeStorage, 'isEncryptionAvailable' | 'encryptString' | 'decryptString'>
type Entries = Map<string, unknown>

/** What one write to the file brings: a text under each changed key, nothing under a removed one. */
type Changes = Map<string, string | undefined>

/**
 * The page's secrets, encrypted by the system, in one small file. Changes that arrive while the file is
 * written share the next write, and each call is answered when its own change is safely on the disk.
 */
export function createSecureStore({ file, encryption }: { file: string; encryption: Encryption }) {
  let stored: Entries | undefined
  let loading: Promise<Entries> | undefined
  let writing: Changes | undefined
  let next: { changes: Changes; done: Promise<void> } | undefined
  let lastWrite = Promise.resolve()

  /** A failed read is no empty store: it fails this call, and the next one tries again. */
  async function load() {
    if (stored) return
    loading ??= readEntries(file).finally(() => (loading = undefined))
    const entries = await loading
    stored ??= entries
  }

  async function find(key: string) {
    await load()
    for (const changes of [next?.changes, writing]) if (changes?.has(key)) return changes.get(key)
    return stored!.get(key)
  }

  function change(key: string, value: string | undefined) {
    if (!next) {
      const changes: Changes = new Map()
      next = { changes, done: lastWrite.then(() => write(changes)) }
      lastWrite = next.done.catch(() => {})
    }
    next.changes.set(key, value)
    return next.done
  }

  async function write(changes: Changes) {
    next = undefined
    writing = changes
    try {
      await load()
      const entries = new Map(stored)
      if (![...changes].some(([key, value]) => value !== entries.get(key))) return
      for (const [key, value] of changes) {
        if (value === undefined) entries.delete(key)
        else entries.set(key, value)
      }
      await replaceFile(file, JSON.stringify(Object.fromEntries(entries)))
      stored = entries
    } finally {
      writing = undefined
    }
  }

  function assertAvailable() {
    if (!encryption.isEncryptionAvailable()) throw new Error('System secure storage is unavailable')
  }

  return {
    async get(key: unknown) {
      assertStorageKey(key)
      const value = await find(key)
      if (typeof value !== 'string') return null
      assertAvailable()
      try {
        return encryption.decryptString(Buffer.from(value, 'base64'))
      } catch {
        // The system has lost the key, as after a repair of Windows. Failing each time, this one secret would keep its
        // person out for good; what is written in its place leaves a copy to be rescued by hand.
        await copyFile(file, `${file}.unreadable`, constants.COPYFILE_EXCL).catch(() => {})
        return null
      }
    },

    async set(key: unknown, value: unknown) {
      assertStorageKey(key)
      if (typeof value !== 'string') throw new Error('Invalid secure storage value')
      assertAvailable()
      await change(key, encryption.encryptString(value).toString('base64'))
    },

    async remove(key: unknown) {
      assertStorageKey(key)
      await change(key, undefined)
    },
  }
}

function assertStorageKey(key: unknown): asserts key is string {
  if (typeof key !== 'string' || key.length < 1 || key.length > 256)
    throw new Error('Invalid secure storage key')
}

async function readEntries(file: string): Promise<Entries> {
  let text: string
  try {
    text = await readFile(file, 'utf8')
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return new Map()
    throw error
  }
  try {
    const store: unknown = JSON.parse(text)
    if (store && typeof store === 'object' && !Array.isArray(store)) return new Map(Object.entries(store))
  } catch {}
  // Keys may still be rescued from it by hand, so the next write must not replace it.
  await rename(file, `${file}.damaged-${Date.now()}`)
  return new Map()
}

/** The file is the old one or the new one, whatever happens to the process meanwhile. */
async function replaceFile(file: string, text: string) {
  const draft = `${file}.tmp`
  await mkdir(dirname(file), { recursive: true })
  await rm(draft, { force: true }) // a left-over draft would keep its own mode
  const handle = await open(draft, 'wx', 0o600)
  try {
    await handle.writeFile(text)
    await handle.sync()
  } finally {
    await handle.close()
  }
  await moveOver(draft, file)
}
