import { tokenAlias } from '../_platform/aliases.ts'
import { forCallers, Refusal, text } from '../_platform/function.ts'

/** A one-time token with which the computer that claimed the caller's request signs in to the same profile. */
export default forCallers(async ({ body, caller, platform, accounts }) => {
  const [link] = await platform.query<{ expires_at: string }>(
    `select to_jsonb(expires_at) #>> '{}' as expires_at from private.device_links
    where id::text = $1 and owner_id = $2 and state = 'claimed' and expires_at > now()`,
    [text(body, 'requestId'), caller.id],
  )
  if (!link) throw new Refusal(409, 'Запрос на подключение устарел. Создайте новый код.')
  const email = caller.email || tokenAlias(platform)
  const { user_metadata: told } = caller
  await accounts.update(caller.id, {
    ...(!caller.email && { email, email_confirm: true }),
    user_metadata: {
      // an address of its own makes an account look registered: this keeps it a temporary one
      ...(!caller.email && { ruvo_profile_mode: told['ruvo_profile_mode'] ?? 'anonymous' }),
      ruvo_linked_account: true,
    },
  })
  const token = await accounts.oneTimeToken(email)
  return {
    userId: caller.id,
    tokenHash: token.hashed_token,
    verificationType: token.verification_type,
    expiresAt: link.expires_at,
  }
})
