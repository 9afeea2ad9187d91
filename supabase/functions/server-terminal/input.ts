/*
 * Turns the raw fields of a request into an address and a credential, refusing with 400 what is
 * out of range, and turns SSH failures into refusals that people can read. Nothing here contacts a
 * server.
 */
import { type Body, Refusal, text } from '../_platform/function.ts'
import { type Address, type Server, SshFailure } from '../_services/ssh/client.ts'

const sentences: Record<SshFailure['reason'], string> = {
  address: 'Такого адреса в интернете нет. Серверы внутри домашней или рабочей сети отсюда не видны.',
  unreachable: 'Сервер не отвечает по этому адресу. Проверьте адрес и порт.',
  other_key:
    'Сервер показал другой ключ, чем раньше. Вход остановлен: сверьте отпечаток и сохраните сервер заново.',
  rejected: 'Сервер не принял имя, пароль или ключ.',
  unreadable_key: 'Ключ не читается. Проверьте его текст и парольную фразу.',
}

/** Words a failure for people. */
export function told(error: unknown): never {
  // Throws in both cases, so `.catch(told)` leaves the type of the successful result as it was.
  // Errors of other kinds pass through unchanged.
  throw error instanceof SshFailure ? new Refusal(400, sentences[error.reason]) : error
}

export function addressIn(body: Body): Address {
  const host = text(body, 'host').trim()
  // `"22"` becomes 22; a missing port becomes NaN and an empty one 0, and both are refused below.
  const port = Number(body['port'])
  if (!host || host.length > 255 || !Number.isInteger(port) || port < 1 || port > 65535) {
    throw new Refusal(400, 'Укажите адрес и порт сервера.')
  }
  return { host, port }
}

export function signOf(body: Body): Server['sign'] {
  // Not trimmed: spaces may belong to a password.
  const credential = text(body, 'credential')
  if (!credential || credential.length > 20_000) throw new Refusal(400, 'Укажите пароль или ключ.')
  // Any other `authType`, even a missing one, means a password.
  if (body['authType'] !== 'private_key') return { password: credential }
  return {
    privateKey: credential,
    ...(typeof body['passphrase'] === 'string' && body['passphrase'] && { passphrase: body['passphrase'] }),
  }
}
