/*
 * Checks how the typed form becomes the input for the service and how a saved server becomes a
 * form again, including which values make it incomplete.
 */
import { expect, test } from 'vitest'
import { emptyForm, formOf, serverIn } from './serverForm.ts'

const form = {
  ...emptyForm,
  name: ' Склад ',
  host: ' sklad.example ',
  username: 'deploy',
  credential: ' with spaces ',
  passphrase: 'word',
}

test('a whole form is sent trimmed, but for what opens the server', () => {
  const server = { name: 'Склад', host: 'sklad.example', port: 22, username: 'deploy' }
  // Spaces can be part of a password, so they must survive, while name and host lose theirs.
  const credential = ' with spaces '
  expect(serverIn(form, '')).toEqual({ ...server, authType: 'password', credential })
  expect(serverIn({ ...form, authType: 'private_key', connectionId: 'one' }, 'project')).toEqual({
    ...server,
    authType: 'private_key',
    credential,
    passphrase: 'word',
    connectionId: 'one',
    projectId: 'project',
  })
})

// The ports lie just outside 1 to 65535; the empty one counts as 0, since Number('') is 0.
test.each([{ port: '0' }, { port: '65536' }, { port: '' }, { host: ' ' }, { credential: '' }])(
  'with %j it is not whole',
  (missing) => expect(serverIn({ ...form, ...missing }, '')).toBeUndefined(),
)

test('to change a server one opens it again', () => {
  const saved = { ...form, port: 2222, id: 'one', workingDirectory: '/' }
  expect(formOf(saved)).toMatchObject({ connectionId: 'one', port: '2222', credential: '', passphrase: '' })
  // The emptied credential alone makes it incomplete; all the other fields are filled.
  expect(serverIn(formOf(saved), '')).toBeUndefined()
})
