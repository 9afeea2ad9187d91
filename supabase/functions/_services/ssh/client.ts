import type { Buffer } from 'node:buffer'
import { createHash } from 'node:crypto'
import type { Duplex } from 'node:stream'
import ssh2, { type Client } from 'ssh2'
import type { Platform } from '../../_platform/platform.ts'
import { numberOf } from '../../_platform/reach.ts'
import { listen, type Said } from './output.ts'

const SILENCE_MS = 15_000

export type Address = { host: string; port: number }
export type Server = Address & {
  username: string
  /** A private key comes with the words that open it, if any. */
  sign: { password: string } | { privateKey: string; passphrase?: string }
  /** Of the host's key: another one means another machine. */
  fingerprint: string
}

export class SshFailure extends Error {
  readonly reason: 'address' | 'unreachable' | 'other_key' | 'rejected' | 'unreadable_key'

  constructor(reason: SshFailure['reason']) {
    super(`ssh: ${reason}`)
    this.reason = reason
  }
}

/** Knocks, looks at the host's key and leaves. */
export async function readFingerprint(platform: Platform, address: Address): Promise<string> {
  let seen = ''
  const look = (fingerprint: string) => {
    seen = fingerprint
    return false
  }
  await open(platform, { ...address, username: 'talvek', sign: { password: '' } }, look).catch(
    (error: unknown) => {
      if (!seen) throw error
    },
  )
  return seen
}

export type Shell = Awaited<ReturnType<typeof signIn>>

/** The host's key is looked at before anything secret is said. */
export async function signIn(platform: Platform, server: Server) {
  const client = await open(platform, server, (fingerprint) => fingerprint === server.fingerprint)
  return {
    /** What it said and how it ended; `exitCode` is missing when nobody saw its end. */
    run: (command: string, signal: AbortSignal) => run(client, command, signal),

    /** A way from that server to another one, or to itself. */
    tunnel: ({ host, port }: Address) =>
      new Promise<Duplex>((answer, fail) => {
        client.forwardOut('127.0.0.1', 0, host, port, (error, channel) =>
          error ? fail(new SshFailure('unreachable')) : answer(channel),
        )
      }),

    close: () => void client.end(),
  }
}

async function open(
  platform: Platform,
  { host, port, username, sign }: Omit<Server, 'fingerprint'>,
  trust: (fingerprint: string) => boolean,
): Promise<Client> {
  const address = await numberOf(platform, host).catch(() => {
    throw new SshFailure('address')
  })
  const client = new ssh2.Client()
  let isOther = false
  const hostVerifier = (key: Buffer) => {
    // as `ssh-keygen -l` writes it
    const hash = createHash('sha256').update(key).digest('base64').replace(/=+$/, '')
    isOther = !trust(`SHA256:${hash}`)
    return !isOther
  }
  return new Promise((answer, fail) => {
    client.on('ready', () => answer(client))
    // stays, for a connection that breaks later: whoever waits hears it from their channel
    client.on('error', ({ level }) => {
      const isRejected = level === 'client-authentication'
      fail(new SshFailure(isOther ? 'other_key' : isRejected ? 'rejected' : 'unreachable'))
      client.destroy()
    })
    client.on('close', () => fail(new SshFailure('unreachable')))
    // many servers ask for a password as if it were any question
    client.on('keyboard-interactive', (_name, _text, _language, prompts, reply) =>
      reply(prompts.map(() => ('password' in sign ? sign.password : ''))),
    )
    try {
      client.connect({
        host: address,
        port,
        username,
        ...sign,
        hostVerifier,
        tryKeyboard: 'password' in sign,
        readyTimeout: SILENCE_MS,
        keepaliveInterval: SILENCE_MS,
      })
    } catch {
      fail(new SshFailure('unreadable_key'))
    }
  })
}

type Ended = { stdout: Said; stderr: Said; exitCode?: number | null }

const NOTHING: Said = { text: '', cut: false }

/** Never fails: from here on the command may have begun. */
const run = (client: Client, command: string, signal: AbortSignal) =>
  new Promise<Ended>((answer) => {
    client.exec(command, (error, channel) => {
      if (error) return answer({ stdout: NOTHING, stderr: NOTHING })
      const stdout = listen(channel)
      const stderr = listen(channel.stderr)
      let ended: Pick<Ended, 'exitCode'> = {}
      channel.on('exit', (exitCode: number | null) => (ended = { exitCode }))
      const leave = () => client.destroy()
      signal.addEventListener('abort', leave)
      channel.on('close', () => {
        signal.removeEventListener('abort', leave)
        answer({ stdout: stdout(), stderr: stderr(), ...ended })
      })
      channel.end() // nobody is there to type
      if (signal.aborted) leave()
    })
  })
