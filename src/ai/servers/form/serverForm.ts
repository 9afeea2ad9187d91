import type { ServerConnection, ServerConnectionInput } from '../../data/index.ts'

export type ServerForm = {
  /** The server that is being changed. */
  connectionId?: string
  name: string
  host: string
  port: string
  username: string
  authType: ServerConnection['authType']
  credential: string
  passphrase: string
}

export const emptyForm: ServerForm = {
  name: '',
  host: '',
  port: '22',
  username: '',
  authType: 'password',
  credential: '',
  passphrase: '',
}

/** What opens the server has to be entered again: nobody but the service knows it. */
export const formOf = ({ id, name, host, port, username, authType }: ServerConnection): ServerForm => ({
  ...emptyForm,
  connectionId: id,
  name,
  host,
  port: String(port),
  username,
  authType,
})

export const onlyDigits = (text: string) => text.replace(/\D/g, '')

/** Nothing as long as something is missing. */
export function serverIn(
  { passphrase, port: typedPort, ...form }: ServerForm,
  projectId: string,
): Omit<ServerConnectionInput, 'expectedFingerprint'> | undefined {
  const [name, host, username] = [form.name, form.host, form.username].map((text) => text.trim())
  const port = Number(typedPort)
  if (!name || !host || !username || !form.credential.trim() || !(port >= 1 && port <= 65535))
    return undefined
  return {
    ...form,
    name,
    host,
    username,
    port,
    ...(projectId && { projectId }),
    ...(form.authType === 'private_key' && { passphrase }),
  }
}
