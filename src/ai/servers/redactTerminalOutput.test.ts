import { expect, test } from 'vitest'
import { redactTerminalOutput } from './redactTerminalOutput.ts'

const key = (label: string) => `-----BEGIN ${label}-----\nMIIE\nabcd\n-----END ${label}-----`

test.each([
  [`до\n${key('OPENSSH PRIVATE KEY')}\nпосле`, 'до\n[PRIVATE KEY REDACTED]\nпосле'],
  [`${key('PRIVATE KEY')} ${key('RSA PRIVATE KEY')}`, '[PRIVATE KEY REDACTED] [PRIVATE KEY REDACTED]'],
  ['-----BEGIN PRIVATE KEY-----\nMIIE\nabc', '[PRIVATE KEY REDACTED]'],
  [key('CERTIFICATE'), key('CERTIFICATE')],
  ['PORT=80\ngithub_token = a b c\nDB_PASS=\nA=1', 'PORT=80\ngithub_token =[REDACTED]\nDB_PASS=\nA=1'],
  ['KEYBOARD=us', 'KEYBOARD=[REDACTED]'],
  ['  API_KEY=abc next', '  API_KEY=[REDACTED] next'],
  ['password: qwerty, login: anna', 'password: [REDACTED], login: anna'],
  ['The password is qwerty.', 'The password is [REDACTED]'],
  ['{ "password": "qwerty", "port": 1 }', '{ "password": [REDACTED], "port": 1 }'],
  ['Пароль — мороз; ключ доступа: 42', 'Пароль — [REDACTED]; ключ доступа: [REDACTED]'],
  ['postgres://anna:qwe:rty@db.example/shop', 'postgres://anna:[REDACTED]@db.example/shop'],
  ['redis://:qwerty@cache.example:6379', 'redis://:[REDACTED]@cache.example:6379'],
  ['https://example.org:8080/a', 'https://example.org:8080/a'],
])('%j is shown as %j', (output, shown) => {
  expect(redactTerminalOutput(output)).toBe(shown)
})

test('a long output is read in no time', () => {
  const output = 'a'.repeat(400_000)
  expect(redactTerminalOutput(output)).toBe(output)
})
