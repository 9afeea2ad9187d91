import { hasLoginAlias, loginAlias } from '../_platform/aliases.ts'
import { forCallers, Refusal, text } from '../_platform/function.ts'
import { passwordDigest } from '../_platform/passwords.ts'

/** Gives the caller's profile a password, or a new one. */
export default forCallers(async ({ body, caller, platform, accounts }) => {
  const password = await passwordDigest(text(body, 'password'))
  const backup = await platform.query('select from public.profile_key_backups where user_id = $1', [
    caller.id,
  ])
  // the password opens the backup of the keys: without one, nobody could ever sign in with it
  if (!backup.length) throw new Refusal(409, 'Сначала сохраните резервную копию ключей.')
  await accounts.update(caller.id, {
    ...(!hasLoginAlias(platform, caller) && { email: loginAlias(platform), email_confirm: true }),
    password,
    user_metadata: { ruvo_profile_mode: 'protected', ruvo_protected_account: true },
  })
  await platform.query('select private.keep_only_session($1, $2)', [caller.id, caller.session])
  return { userId: caller.id }
})
