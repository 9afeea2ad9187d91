/*
 * Drives the entry form without a screen, against a started service, and checks what its store
 * holds and who is signed in afterwards. The first test leaves an account behind on the shared
 * service and uses it to meet a taken login; the second registers a name of its own and breaks the
 * line halfway.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'

import { startService, type Service } from '../../../../dev/service/index.ts'
import { i18n, loadLanguage } from '../../../i18n/index.ts'
import { startComputer, type Computer } from '../../testing/computer.ts'
import { createEntryForm } from './entryForm.ts'

const PASSWORD = 'Пароль из десяти'

let service: Service
let computer: Computer
beforeAll(async () => {
  ;[service] = await Promise.all([startService(), loadLanguage('ru')])
  computer = startComputer(service)
})
afterAll(async () => {
  computer.kill()
  await service.close()
})

const open = ({ accounts }: Computer) =>
  createEntryForm({ accounts, unfinishedLogin: () => accounts.store.getState().unfinishedLogin })

test('a login, a password, and a taken login with ways out', async () => {
  const form = open(computer)
  // A login has at most 24 characters. The leading @ is dropped and does not count; a 25th leaves
  // 24 in the field and brings up the helper text.
  form.typeLogin(`@${'a'.repeat(24)}`)
  expect(form.store.getState()).toMatchObject({ login: 'a'.repeat(24), error: undefined })
  form.typeLogin('a'.repeat(25))
  expect(form.store.getState()).toMatchObject({ login: 'a'.repeat(24), error: i18n.t('entry.loginHelper') })
  form.typeLogin('@anna__ ')
  form.typeLogin('анна')
  expect(form.store.getState()).toMatchObject({ login: 'anna__', error: i18n.t('entry.loginAlphabet') })
  await form.submit()
  // Five characters are too few: submitting them neither leaves the step nor sets an error.
  form.typePassword('short')
  await form.submit()
  expect(form.store.getState()).toMatchObject({ mode: 'password', error: undefined })
  // Editing the login leads back to its own step and drops the password typed for the former one.
  form.typeLogin('anna_')
  expect(form.store.getState()).toMatchObject({ mode: 'create', password: '' })
  await form.submit()
  form.typePassword(PASSWORD)
  await form.submit()
  expect(computer.user()).toMatchObject({ handle: 'anna_' })

  const other = open(startComputer(service))
  // Capitals make no other login: 'Anna_' meets the existing 'anna_', which is offered for signing
  // in beside a suggestion with three digits added.
  other.typeLogin('Anna_')
  await other.submit()
  const { suggestion, previousLogin, error } = other.store.getState()
  expect({ previousLogin, error }).toEqual({ previousLogin: 'anna_', error: i18n.t('entry.loginTaken') })
  expect(suggestion).toMatch(/^anna_[1-9]\d\d$/)
})

test('a registration whose session was lost goes on with the password that was typed', async () => {
  const laptop = startComputer(service)
  const form = open(laptop)
  form.typeLogin('boris')
  await form.submit()
  form.typePassword(PASSWORD)
  // Only the password login is dropped, so the account comes into being but its session does not.
  // The form moves on to signing in, and the second submit succeeds with nothing typed again.
  laptop.network.decide((url) => (url.endsWith('profile-password-login') ? 'drop' : 'pass'))
  await form.submit()
  expect(form.store.getState()).toMatchObject({
    mode: 'login',
    error: i18n.t('phoneAuth.errors.unavailable'),
  })
  laptop.network.decide(() => 'pass')
  await form.submit()
  expect(laptop.user()).toMatchObject({ handle: 'boris', isProtected: true })
  laptop.kill()
})
