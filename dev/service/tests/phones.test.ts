import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { startService, type Service } from '../index.ts'
import { connect, done, type Person, refusal, register } from './person.ts'

type Ticket = { id: string; secret: string; phone: string; recipient: string; message: string }
type Client = ReturnType<typeof connect>

let service: Service
let anna: Person
const said: string[] = []
beforeAll(async () => {
  service = await startService({ say: (line) => said.push(line) })
  anna = await register(service, 'anna')
})
afterAll(() => service.close())

let last = 0
const newNumber = () => `+7900555${String(++last).padStart(4, '0')}`
const ask = (client: Client, action: string, fields: object = {}) =>
  client.functions.invoke('phone-auth', { body: { action, ...fields } })

const device = () => ({
  deviceId: crypto.randomUUID(),
  publicKey: `${'n'.repeat(43)}=`,
  deviceName: 'Компьютер',
})
const start = (client: Client, phone: string, purpose = 'login') =>
  done(ask(client, 'start', { phone, purpose, ...device() })) as Promise<Ticket>
const code = async (call: PromiseLike<{ error: unknown }>) => (await refusal(call))?.error

async function enter(phone: string) {
  const client = connect(service)
  const ticket = await start(client, phone)
  await service.receiveText(phone, ticket.message)
  return { client, ticket, completion: await done(ask(client, 'complete', ticket)) }
}

async function enterAnew(phone: string) {
  const { client, completion } = await enter(phone)
  const { user } = await done(client.auth.verifyOtp({ token_hash: completion.tokenHash, type: 'email' }))
  return { client, id: user!.id }
}

test('a text from the right phone makes an account, and the way in is told again after a lost answer', async () => {
  const phone = newNumber()
  const client = connect(service)
  const ticket = await start(client, ` ${phone.slice(0, 2)} (${phone.slice(2, 5)}) ${phone.slice(5)}`)
  expect(ticket).toMatchObject({ phone, recipient: '+447700900100' })
  const state = async () => (await done(ask(client, 'status', ticket))).state as string
  for (const [from, text] of [
    [newNumber(), ticket.message],
    [phone, 'TALVEK 2222 2222 22'],
    [phone, 'Привет!'],
  ]) {
    await service.receiveText(from, text)
    expect(await state()).toBe('waiting')
  }
  expect(await code(ask(client, 'complete', ticket))).toBe('retry_later')
  await service.receiveText(phone.slice(1), `  ${ticket.message.toLowerCase().replaceAll(' ', '')}.`)
  expect(await state()).toBe('verified')
  expect(await code(ask(client, 'complete', { ...ticket, secret: 'another' }))).toBe('expired')

  const lost = await done(ask(client, 'complete', ticket))
  const { userId, created, tokenHash } = await done(ask(client, 'complete', ticket))
  expect({ userId, created }).toEqual({ userId: lost.userId, created: true })
  const { user } = await done(client.auth.verifyOtp({ token_hash: tokenHash, type: 'email' }))
  expect(user).toMatchObject({
    id: userId,
    phone: phone.slice(1),
    app_metadata: { ruvo_phone_onboarding_required: true },
  })

  expect(await code(ask(client, 'onboard', { name: '\u200b' }))).toBe('invalid_name')
  await done(ask(client, 'onboard', { name: 'Вера' }))
  const { user: now } = await done(client.auth.refreshSession())
  expect(now!.app_metadata).toEqual({ ruvo_phone_onboarding_required: false })
  const { display_name } = await done(
    client.from('profiles').select('display_name').eq('id', userId).single(),
  )
  expect(display_name).toBe('Вера')
})

test('the address that is printed stands in for sending the text', async () => {
  const phone = newNumber()
  const client = connect(service)
  const ticket = await start(client, phone)
  const line = said.at(-1)!
  for (const part of [ticket.message, ticket.phone, ticket.recipient]) expect(line).toContain(part)
  expect((await fetch(/http\S+$/.exec(line)![0])).status).toBe(200)
  expect(await done(ask(client, 'status', ticket))).toEqual({ state: 'verified' })
})

test('a known number opens no chats by itself: its owner is asked on a device of theirs, or for the password', async () => {
  const phone = newNumber()
  const ticket = await start(anna.client, phone, 'link')
  await service.receiveText(phone, ticket.message)
  expect(await code(ask(connect(service), 'complete', ticket))).toBe('unauthorized')
  for (let time = 0; time < 2; time++)
    expect(await done(ask(anna.client, 'complete', ticket))).toEqual({
      userId: anna.id,
      created: false,
      linked: true,
    })
  expect(await code(ask(anna.client, 'start', { phone: newNumber(), purpose: 'link' }))).toBe(
    'phone_already_linked',
  )

  const { client, ticket: request, completion } = await enter(phone)
  expect(completion).toMatchObject({
    userId: anna.id,
    created: false,
    recovery: 'password',
    handle: 'anna',
    deviceClaim: { requestId: request.id, claimSecret: request.secret },
  })
  expect(completion.tokenHash).toBeUndefined()
  expect(await done(anna.client.rpc('pending_phone_device_logins'))).toEqual([
    { requestId: request.id, deviceName: 'Компьютер' },
  ])
  await done(ask(client, 'cancel', request))
  expect(await done(anna.client.rpc('pending_phone_device_logins'))).toEqual([])

  const other = await enterAnew(newNumber())
  expect(await code(ask(other.client, 'start', { phone, purpose: 'link' }))).toBe('phone_already_linked')
  const boris = await register(service, 'boris')
  const taken = await start(boris.client, phone, 'link')
  await service.receiveText(phone, taken.message)
  expect(await code(ask(boris.client, 'complete', taken))).toBe('phone_in_use')
})

test('the password opens a profile by its number; guessing is counted', async () => {
  const phone = newNumber()
  const vera = await register(service, 'vera')
  const ticket = await start(vera.client, phone, 'link')
  await service.receiveText(phone, ticket.message)
  await done(ask(vera.client, 'complete', ticket))
  const nobody = connect(service)
  const open = (password: string) => ask(nobody, 'password', { phone, password })
  expect(await done(open('Пароль из десяти'))).toMatchObject({ userId: vera.id })
  for (let time = 0; time < 10; time++)
    expect(await code(open('Не тот пароль'))).toBe('password_login_failed')
  expect(await code(open('Не тот пароль'))).toBe('rate_limited')
})

test('people are found by their number only when they want to, and nobody tries out lists of numbers', async () => {
  const [mine, theirs] = [newNumber(), newNumber()]
  const [me, them] = [await enterAnew(mine), await enterAnew(theirs)]
  const contacts = (who: { client: Client }, fields?: object) => ask(who.client, 'contacts', fields)
  expect(await done(contacts(me, { phones: [mine, theirs] }))).toEqual({ matches: [], discoverable: false })
  expect(await done(contacts(them, { discoverable: true }))).toEqual({ matches: [], discoverable: true })
  const found = { user_id: them.id, phone: theirs, display_name: expect.any(String) }
  expect(await done(contacts(me))).toEqual({ matches: [found], discoverable: false })
  expect(await done(contacts(me, { phones: [] }))).toMatchObject({ matches: [] })

  const many = Array.from({ length: 2001 }, (_, at) => `+7900${String(at).padStart(7, '0')}`)
  expect(await code(contacts(me, { phones: many }))).toBe('invalid_contacts')
  const lists = many.slice(0, 5).map((phone) => [phone])
  const answers = []
  for (const phones of lists) answers.push(await code(contacts(me, { phones })))
  expect(answers).toEqual([undefined, undefined, undefined, undefined, 'rate_limited'])
  expect(await code(contacts({ client: connect(service) }))).toBe('unauthorized')
  expect(await code(contacts(await register(service, 'gleb')))).toBe('phone_required')
})

test('a request ends after ten minutes by the clock of the service, and is forgotten', async () => {
  const client = connect(service)
  const phone = newNumber()
  const ticket = await start(client, phone)
  const letTimePass = () =>
    service.query(`update private.phone_requests set expires_at = expires_at - interval '1 hour'`)
  await letTimePass()
  await service.receiveText(phone, ticket.message)
  expect(await done(ask(client, 'status', ticket))).toEqual({ state: 'expired' })
  await letTimePass()
  // The service may be tidying up itself at this moment, and then leaves the rest for the next time.
  await vi.waitFor(async () => {
    await service.query('select private.housekeeping()')
    expect(await code(ask(client, 'status', ticket))).toBe('expired')
  }, 5_000)
})
