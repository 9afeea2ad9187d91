import { forCallers, Refusal } from '../_platform/function.ts'

/** Ends a profile that nobody could ever sign in to again. */
export default forCallers(async ({ caller, platform: { query } }) => {
  const [account] = await query<{ temporary: boolean }>('select private.is_temporary($1) as temporary', [
    caller.id,
  ])
  if (!account.temporary)
    throw new Refusal(403, 'Профиль с паролем или телефоном удаляется только с подтверждением.')
  await query('select private.delete_account($1)', [caller.id])
  return { deleted: true }
})
