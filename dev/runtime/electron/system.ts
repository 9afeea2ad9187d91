// `dialog`, `shell` and `safeStorage`: what the desktop around the window does.
import { spawn } from 'node:child_process'
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { basename, join, parse } from 'node:path'
import type { Control } from './control.ts'

export function createDialog({ control }: { control: Control }) {
  // At most one of these two lists holds anything: an answer is kept only when no question waits,
  // and a question only when no answer does. Both are served oldest first.
  const answers: unknown[] = []
  const asked: PromiseWithResolvers<unknown>[] = []
  const answered = <T>(): Promise<T> => {
    // The length is tested, not the value, because null is a real answer: it cancels a save
    // dialog.
    if (answers.length) return Promise.resolve(answers.shift() as T)
    const question = Promise.withResolvers<unknown>()
    asked.push(question)
    return question.promise as Promise<T>
  }
  // An answer may be given before the question is asked.
  control.on('answerDialog', (answer: unknown) => {
    const question = asked.shift()
    if (question) question.resolve(answer)
    else answers.push(answer)
  })

  return {
    async showSaveDialog(_window: unknown, { defaultPath = 'file' }: Electron.SaveDialogOptions) {
      if (control.active) {
        const filePath = await answered<string | null>()
        return { canceled: filePath === null, filePath: filePath ?? '' }
      }
      // No dialog of the system can be had from here, so the file goes where downloads go.
      const downloads = join(homedir(), 'Downloads')
      // Only the last part of the proposed path is used, so a folder named in it has no effect
      // here.
      const filePath = freeName(join(existsSync(downloads) ? downloads : homedir(), basename(defaultPath)))
      console.log(`Saving ${filePath}`)
      return { canceled: false, filePath }
    },
    async showMessageBox(_window: unknown, { cancelId = 0 }: Electron.MessageBoxOptions) {
      // Outside tests no box appears, and the shell hears at once that the cancelling button was
      // chosen, or button 0 if it named none.
      return { response: control.active ? await answered<number>() : cancelId, checkboxChecked: false }
    },
  } satisfies Record<
    string,
    (
      window: never,
      options: never,
    ) => Promise<Electron.SaveDialogReturnValue | Electron.MessageBoxReturnValue>
  >
}

function freeName(path: string) {
  const { dir, name, ext } = parse(path)
  // The name is split once, so numbers don't pile up: if "a.pdf" and "a (2).pdf" exist, the result
  // is "a (3).pdf".
  for (let number = 2; existsSync(path); number++) path = join(dir, `${name} (${number})${ext}`)
  return path
}

export function createShell({ control }: { control: Control }) {
  const opened: string[] = []
  control.on('openedLinks', () => opened)

  return {
    async openExternal(url) {
      // The link is noted before the test for `active`, so tests can read it although no browser
      // starts.
      opened.push(url)
      if (control.active) return
      // A missing `xdg-open` is reported as an `error` event, which would end the process if
      // nobody listened. `unref` lets the shell exit without waiting for the child.
      spawn('xdg-open', [url], { stdio: 'ignore', detached: true })
        .on('error', () => console.log(`Open ${url}`))
        .unref()
    },
  } satisfies Pick<Electron.Shell, 'openExternal'>
}

/** Texts sealed with a random key that only this person's account can read. */
export function createSafeStorage({ userData }: { userData: () => string }) {
  let key: Buffer | undefined

  function theKey(): Buffer {
    if (key) return key
    const path = join(userData(), 'string-encryption-key')
    try {
      // With `wx` an existing key is never overwritten, which would make every text sealed with it
      // unreadable. EEXIST is therefore the usual case on later starts, and the key is read back
      // from the file either way.
      writeFileSync(path, randomBytes(32), { flag: 'wx', mode: 0o600, flush: true })
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error
    }
    return (key = readFileSync(path))
  }

  return {
    isEncryptionAvailable: () => true,
    encryptString(text) {
      // GCM must not see a nonce twice under one key, so each text gets a new one. The result is
      // 12 bytes of nonce, the encrypted text and 16 bytes of tag: "hi" becomes 30 bytes.
      const nonce = randomBytes(12)
      const cipher = createCipheriv('aes-256-gcm', theKey(), nonce)
      return Buffer.concat([nonce, cipher.update(text, 'utf8'), cipher.final(), cipher.getAuthTag()])
    },
    decryptString(sealed) {
      const cipher = createDecipheriv('aes-256-gcm', theKey(), sealed.subarray(0, 12))
      // The tag must be set before `final`, which throws if the text was altered or sealed with
      // another key.
      cipher.setAuthTag(sealed.subarray(-16))
      return Buffer.concat([cipher.update(sealed.subarray(12, -16)), cipher.final()]).toString()
    },
  } satisfies Pick<Electron.SafeStorage, 'isEncryptionAvailable' | 'encryptString' | 'decryptString'>
}
