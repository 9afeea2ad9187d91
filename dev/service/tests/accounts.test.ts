/*
 * Runs sign-in, passwords, device linking and the deletion of accounts against a real service,
 * through the same kind of client that a page uses. One service is started for the whole file and
 * its data stays between tests, so a test must register handles that no other test takes. Each
 * `connect` gives a separate client, which stands for another browser or computer.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Service, startService } from '../index.ts'
import {
  addDevice,
  connect,
  directChat,
  done,
  listen,
  message,
  PASSWORD,
  refusal,
  register,
  signIn,
} from './person.ts'

let service: Service

beforeAll(async () => {
  service = await startService()
})
afterAll(() => service.close())

test('a refresh token works again while its successor may not have arrived, and never later', async () => {
  const client = connect(service)
  const { session } = await done(client.auth.signInAnonymously())
  const refresh = async (token: string) =>
    (await done(connect(service).auth.refreshSession({ refresh_token: token }))).session!.refresh_token
  // Each refresh below runs on a new client, so the tokens are passed by hand and no client's own
  // storage gets in the way.
  const first = session!.refresh_token
  const second = await refresh(first)
  // The second token hasn't been used yet, so its answer may have been lost: asking again with the
  // first gives the same successor instead of a new one.
  expect(await refresh(first)).toBe(second)
  // Using the second token proves that it arrived. From here on the first counts as a copy.
  const third = await refresh(second)
  await expect(refresh(first)).rejects.toThrow('Сессия закончилась')
  // somebody has a copy: the whole session is over
  await expect(refresh(third)).rejects.toThrow('Сессия закончилась')
  // The access token this client got at sign-in is refused as well: the role is looked up through
  // the session's row at each request, so a session that ended takes its rights along at once.
  expect((await client.from('profiles').select('id')).status).toBe(401)
  expect((await client.auth.getUser()).error).toMatchObject({ name: 'AuthSessionMissingError' })
})

test('passwords are tried ten times, and a new one ends the sessions of the old', async () => {
  const anna = await register(service, 'anna')
  const elsewhere = connect(service)
  await signIn(elsewhere, 'anna')
  // Taken before the password changes, to see below that a one-time token from the old time opens
  // nothing either.
  const saved = await oneTimeToken(elsewhere)

  // 128 letters, but 256 bytes in UTF-8: a limit counted in bytes instead of characters would show
  // here.
  const password = 'п'.repeat(128)
  await done(anna.client.functions.invoke('protect-profile', { body: { password } }))
  await signIn(anna.client, 'anna', password)
  expect((await elsewhere.from('profiles').select('id')).status).toBe(401)
  expect((await elsewhere.auth.refreshSession()).error?.status).toBe(400)
  expect((await connect(service).auth.verifyOtp(saved)).error?.code).toBe('otp_expired')

  const attempt = (password: string, handle = 'anna') =>
    refusal(connect(service).functions.invoke('profile-password-login', { body: { handle, password } }))
  const wrong = await attempt(PASSWORD)
  expect(wrong).toMatchObject({ status: 400 })
  // A handle that nobody has gets the very same answer, so the answer doesn't tell whether an
  // account exists.
  expect(await attempt(PASSWORD, 'nobody_here')).toEqual(wrong)
  // The attempts go out at once, so counting must hold under concurrency. One wrong password for
  // anna was spent above; nine more get a 400, which makes ten, and the other eleven are turned
  // away.
  const rest = await Promise.all(Array.from({ length: 20 }, () => attempt(PASSWORD)))
  expect(rest.filter((answer) => answer?.status === 400)).toHaveLength(9)
  // Once the tries are used up, even the right password is refused.
  expect(await attempt(password)).toMatchObject({ status: 429 })
})

/** With which a computer could come back later. */
async function oneTimeToken(client: ReturnType<typeof connect>) {
  // Goes through the first half of linking a device: the signed-in client makes a code, a client
  // without a session claims it, and the first one prepares the token. The link is neither
  // approved nor consumed, so the token stays unused.
  const { requestId, code } = await done(client.rpc('create_device_link'))
  await done(
    connect(service).rpc('claim_device_link', {
      link_code: code,
      target_device_id: crypto.randomUUID(),
      target_public_key: `${'B'.repeat(43)}=`,
      target_device_name: 'Компьютер',
      claim_secret: 's'.repeat(44),
    }),
  )
  const prepared = await done(client.functions.invoke('prepare-device-link', { body: { requestId } }))
  return { token_hash: prepared.tokenHash, type: prepared.verificationType }
}

test('a taken handle fails the sign-up and leaves no account', async () => {
  const signUp = () =>
    connect(service).auth.signInAnonymously({ options: { data: { handle: 'twin', display_name: 'x' } } })
  // Both sign-ups are sent together, so a check for a free handle before the insert can pass for
  // both. Exactly one may end with a session, and the other must fail as a whole.
  const answers = await Promise.all([signUp(), signUp()])
  expect(answers.map(({ error }) => error?.code)).toContain('validation_failed')
  expect(answers.filter(({ data }) => data.session)).toHaveLength(1)
})

test('a second computer joins by code, and loses everything at once when it is signed out from afar', async () => {
  const owner = connect(service)
  const { user } = await done(
    owner.auth.signInAnonymously({ options: { data: { handle: 'vera', display_name: 'Vera' } } }),
  )
  const id = user!.id
  const ownerDevice = await addDevice(owner, id)
  const friend = await register(service, 'boris')

  const { requestId, code } = await done(owner.rpc('create_device_link'))
  const computer = connect(service)
  const secret = 's'.repeat(44)
  const device = crypto.randomUUID()
  const key = `${'B'.repeat(43)}=`
  const claim = {
    target_device_id: device,
    target_public_key: key,
    target_device_name: 'Компьютер',
    claim_secret: secret,
  }
  await done(computer.rpc('claim_device_link', { link_code: code, ...claim }))

  // Boris is signed in and knows the request's id, but the request isn't his.
  expect(
    await refusal(friend.client.functions.invoke('prepare-device-link', { body: { requestId } })),
  ).toMatchObject({
    status: 409,
  })
  const prepared = await done(owner.functions.invoke('prepare-device-link', { body: { requestId } }))
  expect(prepared.userId).toBe(id)
  // The owner enters the computer's device under its own id and key before approving the link.
  await done(owner.from('devices').upsert({ id: device, user_id: id, name: 'Компьютер', public_key: key }))
  const sealed = {
    encrypted_ephemeral_public_key: 'x',
    encrypted_payload: 'x',
    encrypted_nonce: 'x',
    encrypted_aad: 'x',
  }
  const counts = { encrypted_version: 1, copied_key_count: 0, available_key_count: 0 }
  await done(owner.rpc('approve_device_link', { target_request_id: requestId, ...sealed, ...counts }))

  const token = { token_hash: prepared.tokenHash, type: prepared.verificationType }
  const { user: linked } = await done(computer.auth.verifyOtp(token))
  // still a temporary profile, but one that must outlive the sign-out of one of its computers
  expect(linked).toMatchObject({
    id,
    user_metadata: { ruvo_profile_mode: 'anonymous', ruvo_linked_account: true },
  })
  // The token has been spent by the computer, so a further client can't sign in with it.
  expect((await connect(service).auth.verifyOtp(token)).error?.code).toBe('otp_expired')
  await done(computer.rpc('consume_device_link', { target_request_id: requestId, claim_secret: secret }))
  const alive = { last_seen_at: new Date().toISOString() }
  // An update that row rights forbid changes no row and raises no error, so the returned rows are
  // counted.
  expect(await done(computer.from('devices').update(alive).eq('id', device).select('id'))).toHaveLength(1)

  // Vera signed in by hand and has no person object from `register`, so one is made from Boris's
  // with her id put over it.
  const chat = await directChat(friend, { ...friend, id })
  // Both must be listening before the sign-out, or its event could be missed.
  const atComputer = await listen({ client: computer }, ['devices', 'messages'])
  const atOwner = await listen({ client: owner }, ['messages'])
  await done(
    owner.rpc('remote_sign_out_device', { target_device_id: device, current_device_id: ownerDevice }),
  )
  // The computer still hears of its own sign-out. The message goes out after that, when the
  // sign-out is known to have taken effect.
  await atComputer.until(({ new: row }) => Boolean((row as { signed_out_at?: string }).signed_out_at))
  await done(friend.client.from('messages').insert(message(friend, chat)))
  // Waiting for the owner to hear the message shows that it was delivered; without this, silence
  // at the computer could just mean that the check came too early.
  await atOwner.until(({ table }) => table === 'messages')
  expect(atComputer.heard.map(({ table }) => table)).not.toContain('messages')
  // Tables answer with an empty list here, while the function below refuses with a 401.
  expect(await done(computer.from('messages').select('id'))).toEqual([])
  expect(
    await refusal(computer.functions.invoke('media-access', { body: { action: 'capabilities' } })),
  ).toMatchObject({
    status: 401,
  })
  // Even a global sign-out from the computer that was thrown out must leave the owner's session
  // working.
  await computer.auth.signOut({ scope: 'global' })
  expect(await done(owner.from('devices').select('id').eq('id', ownerDevice))).toHaveLength(1)
  for (const client of [owner, computer, friend.client]) await client.removeAllChannels()
})

test('a profile ends when asked properly, and a chat with it too', async () => {
  const [leaving, staying] = [await register(service, 'leaving'), await register(service, 'staying')]
  await directChat(staying, leaving)
  const end = (name: string, body: object) => leaving.client.functions.invoke(name, { body })
  // A registered profile can't take the short way meant for anonymous ones.
  expect(await refusal(end('delete-anonymous-account', {}))).toMatchObject({ status: 403 })
  expect(await refusal(end('delete-profile-account', { confirm: 'yes' }))).toMatchObject({ status: 400 })
  expect(await done(end('delete-profile-account', { confirm: 'DELETE' }))).toEqual({ deleted: true })
  // The same client asks again, but its session went with the account, so this is a 401 and not a
  // second success.
  expect(await refusal(end('delete-profile-account', { confirm: 'DELETE' }))).toMatchObject({ status: 401 })
  // The chat is gone for the one who stayed, too.
  expect(await done(staying.client.from('conversations').select('id'))).toEqual([])

  const visitor = connect(service)
  await done(visitor.auth.signInAnonymously())
  expect(await done(visitor.functions.invoke('delete-anonymous-account'))).toEqual({ deleted: true })
})
