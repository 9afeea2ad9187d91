/*
 * Looks up a profile and its user's email by a normalised handle, then hands both to
 * `signInWithPassword`.
 */
import { forEverybody, text } from '../_platform/function.ts'
import { signInWithPassword } from '../_platform/password-sign-in.ts'

/** Opens a profile by its handle and password. */
export default forEverybody(async (call, request) => {
  const { body, platform } = call
  const name = text(body, 'handle').slice(0, 100).normalize('NFC').trim().replace(/^@/, '').toLowerCase()
  text(body, 'password')
  const [person] = await platform.query<{ handle: string; email: string | null }>(
    'select p.handle, u.email from public.profiles p join auth.users u on u.id = p.id where p.handle = $1',
    [name],
  )
  // An unknown handle leaves `person` undefined and still goes on.
  return signInWithPassword(call, request, { name, person })
})
