import { spawn } from 'node:child_process'
import { type AddressInfo, connect } from 'node:net'
import ssh2, { type Connection } from 'ssh2'

const { Server, utils } = ssh2

/** A server on this machine that runs what it is told, and lets everybody through to others. */
export async function startSshServer({
  port = 0,
  username = 'anna',
  password = 'Пароль сервера',
}: { port?: number; username?: string; password?: string } = {}) {
  // one in two hundred of the library's ed25519 keys can't be read again
  const hostKey = utils.generateKeyPairSync('ecdsa', { bits: 256 })
  const ownKey = utils.generateKeyPairSync('ecdsa', {
    bits: 256,
    passphrase: 'слово',
    cipher: 'aes256-ctr',
    rounds: 1,
  })
  const allowed = utils.parseKey(ownKey.public)
  if (allowed instanceof Error) throw allowed
  const ran: string[] = []
  const connections = new Set<Connection>()

  const server = new Server({ hostKeys: [hostKey.private] }, (connection) => {
    connections.add(connection)
    connection.on('error', () => {})
    connection.on('close', () => connections.delete(connection))
    connection.on('authentication', (asked) => {
      const isKey =
        asked.method === 'publickey' &&
        asked.key.data.equals(allowed.getPublicSSH()) &&
        (!asked.signature || allowed.verify(asked.blob!, asked.signature))
      const isPassword = asked.method === 'password' && asked.password === password
      if (asked.username === username && (isKey || isPassword)) asked.accept()
      else asked.reject(['password', 'publickey'])
    })
    connection.on('session', (accept) => {
      accept().on('exec', (acceptCommand, _, { command }) => {
        ran.push(command)
        const channel = acceptCommand()
        const shell = spawn('sh', ['-c', command], { cwd: '/' })
        channel.on('close', () => shell.kill())
        channel.pipe(shell.stdin)
        shell.stdout.pipe(channel, { end: false })
        shell.stderr.pipe(channel.stderr, { end: false })
        shell.on('close', (code) => {
          channel.exit(code ?? 1)
          channel.end()
        })
      })
    })
    connection.on('tcpip', (accept, refuse, { destIP, destPort }) => {
      const other = connect(destPort, destIP)
      other.on('error', refuse)
      other.on('connect', () => {
        const channel = accept()
        channel.pipe(other).pipe(channel)
        other.removeAllListeners('error').on('error', () => channel.close())
      })
    })
  })
  await new Promise<void>((resolve) => server.listen(port, '127.0.0.1', resolve))
  return {
    port: (server.address() as AddressInfo).port,
    username,
    password,
    /** Opened by the word "слово". */
    privateKey: ownKey.private,
    ran,
    /** Breaks every connection, in the middle of whatever runs. */
    drop() {
      for (const connection of connections) connection.end()
    },
    async close() {
      this.drop()
      await new Promise((resolve) => server.close(resolve))
    },
  }
}
