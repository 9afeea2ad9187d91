import { afterAll, beforeAll, expect, test, vi } from 'vitest'

import { startService, type Service } from '../../dev/service/index.ts'
import { loadLanguage } from '../i18n/index.ts'
import { startComputer, type Computer } from './testing/computer.ts'

const PASSWORD = 'Пароль из десяти'

let service: Service
const computers: Computer[] = []
function start(...options: Parameters<typeof startComputer> extends [unknown, ...infer Rest] ? Rest : never) {
  const computer = startComputer(service, ...options)
  computers.push(computer)
  return computer
}

beforeAll(async () => {
  ;[service] = await Promise.all([startService(), loadLanguage('ru')])
})
afterAll(async () => {
  for (const computer of computers) computer.kill()
  await service.close()
})

test('a person registers and signs in', async () => {
  const first = start()
  await first.accounts.createPasswordAccount('Anna', PASSWORD)
  expect(first.user()).toMatchObject({ handle: 'anna', needsProfileName: true, isProtected: true })
  await first.accounts.updateProfileName('Анна', 'Ветрова')
  expect(first.user()).toMatchObject({ displayName: 'Анна Ветрова', needsProfileName: false })
  const second = start()
  await second.accounts.signInWithPassword('@Anna', PASSWORD)
  expect(second.user()).toMatchObject({ id: first.user()!.id, displayName: 'Анна Ветрова' })
})
