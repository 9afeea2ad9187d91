import { forCallers, Refusal } from '../_platform/function.ts'

/** Ends the caller's profile for good; the page asks for a word, so that nothing does this by accident. */
export default forCallers(async ({ body, caller, platform: { query } }) => {
  if (body['confirm'] !== 'DELETE') throw new Refusal(400, 'Удаление не подтверждено.')
  await query('select private.delete_account($1)', [caller.id])
  return { deleted: true }
})
