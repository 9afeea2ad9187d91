/*
 * Checks the life of a connection form without drawing anything: how it begins from stored values,
 * how edits and a change of provider alter it, when it is complete and what is sent. The last
 * table checks how messages of the service are sorted into problems. Forms are plain values, so
 * each step takes the form the step before returned.
 */
import { expect, test } from 'vitest'
import {
  beginForm,
  chooseProvider,
  type ConnectionForm,
  credentialsIn,
  editField,
  isComplete,
} from './connectionForm.ts'
import { problemIn } from './problems.ts'

/**
 * Without known values the text stays undefined, so beginForm falls back to its own default.
 */
const begin = (type: string, known?: object) => beginForm(type, known && JSON.stringify(known))
/**
 * Types letter by letter, as a person does: 'ab' becomes the edits 'a' and 'ab'. Each edit starts
 * from the form the last one left, so a proposed host has to keep up through every half-written
 * address.
 */
const type = (form: ConnectionForm, key: string, text: string) =>
  Array.from(text).reduce((typed, _, at) => editField(typed, key, text.slice(0, at + 1)), form)

// Known values take the place of the starting ones and are not mixed with them: with an imapHost
// known, the ports are absent. An unknown databaseProvider such as 'oracle' falls back to mysql
// but stays among the values.
test.each([
  ['gmail', undefined, 'webmail', { imapPort: '993', smtpPort: '465' }],
  ['gmail', { imapHost: 'imap.example' }, 'webmail', { imapHost: 'imap.example' }],
  ['subscription-backend', undefined, 'mysql', { databasePort: '3306' }],
  ['subscription-backend', { databaseProvider: 'postgres' }, 'postgres', { databaseProvider: 'postgres' }],
  ['subscription-backend', { databaseProvider: 'oracle' }, 'mysql', { databaseProvider: 'oracle' }],
  ['subscription-backend', { databasePort: 5433 }, 'mysql', { databasePort: '5433' }],
  [
    'github-repository',
    { repositoryOwner: 'anna', repositoryName: 'site' },
    undefined,
    { repositoryOwner: 'anna', repositoryName: 'site', repository: 'anna/site' },
  ],
  ['stripe', undefined, undefined, {}],
])('%s with %j begins as %s with %j', (service, known, provider, values) => {
  expect(begin(service, known)).toEqual({ type: service, provider, name: '', values })
})

test('what is not an object is as good as nothing', () => {
  // The first text fails to parse; the others parse, but to null, a list and a string.
  for (const text of ['{', 'null', '[1]', '"a"']) expect(beginForm('stripe', text)).toEqual(begin('stripe'))
})

test('the hosts of a mailbox follow its address until somebody writes them differently', () => {
  const typed = type(begin('gmail'), 'email', 'anna@Lenimore.Example')
  expect(typed.values).toMatchObject({ imapHost: 'mail.lenimore.example', smtpHost: 'mail.lenimore.example' })
  // This host no longer equals the proposed mail.lenimore.example, so the next address moves
  // smtpHost alone.
  const own = editField(typed, 'imapHost', 'imap.lenimore.example')
  expect(editField(own, 'email', 'anna@more.example').values).toMatchObject({
    imapHost: 'imap.lenimore.example',
    smtpHost: 'mail.more.example',
  })
})

test('another way begins anew, with the name alone', () => {
  const ssh = chooseProvider(begin('subscription-backend', { connectionName: 'Магазин' }), 'mysql_ssh')
  // Going back drops sshHost along with the other values and brings the starting port 3306 again.
  const back = chooseProvider(type(ssh, 'sshHost', 'a.example'), 'mysql')
  expect(back).toMatchObject({ name: 'Магазин', provider: 'mysql', values: { databasePort: '3306' } })
  expect(credentialsIn(back)).toEqual({ databasePort: '3306', databaseProvider: 'mysql' })
  expect(credentialsIn(begin('gmail'))).toMatchObject({ mailProvider: 'imap_smtp' })
})

test('only a form with all that is needed can be sent', () => {
  const known = { connectionName: 'Магазин', databaseHost: 'a', databaseUsername: 'b', databasePassword: 'c' }
  // No port is known here, and the form is still complete, because the port is optional.
  expect(isComplete(begin('subscription-backend', known))).toBe(true)
  expect(isComplete(begin('subscription-backend', { ...known, databasePassword: ' ' }))).toBe(false)
  const postgres = { ...known, databaseProvider: 'postgres' }
  expect(isComplete(begin('subscription-backend', postgres))).toBe(false)
  expect(isComplete(begin('subscription-backend', { ...postgres, databaseName: 'shop' }))).toBe(true)
  // No fields are listed for this service, and a form without fields never counts as complete,
  // even with a name.
  expect(isComplete(begin('ssh-server', { connectionName: 'Склад' }))).toBe(false)
})

// Several messages fit more than one rule, so the table also guards their order. The first
// contains SSH_ENV_, SSH_ and DATABASE_, and has to end at the narrowest of them.
test.each([
  ['SSH_ENV_NOT_FOUND for DATABASE_', 'databaseEnvRejected'],
  ['SSH_REJECTED', 'databaseSshRejected'],
  ['PROVIDER_REJECTED_DATABASE', 'databaseRejected'],
  ['PROVIDER_REJECTED_STRIPE', 'providerRejected'],
  ['GITHUB_OAUTH_NOT_CONFIGURED', 'githubOauthNotConfigured'],
  ['OAUTH_NOT_CONFIGURED', 'oauthNotConfigured'],
  ['GITHUB_REPOSITORY_NOT_AVAILABLE', 'oauthResourceUnavailable'],
  ['GITHUB_REJECTED', 'oauthFailed'],
  ['', 'generic'],
])('%j means %s', (message, problem) => expect(problemIn(message)).toBe(problem))
