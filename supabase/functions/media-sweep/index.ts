import { forService } from '../_platform/function.ts'

/** Every hour: removes files that nobody shows any more, or never did. */
export default forService(async ({ platform: { transaction, media } }) => {
  let removed = 0
  for (let count = 1; count; removed += count) {
    // the rows are gone for good only with the files: what fails in between is done again
    count = await transaction(async (query) => {
      const gone = await query<{ path: string }>(
        'select private.sweep_media() as path union all select cloud.sweep()',
      )
      await media.remove(gone.map(({ path }) => path))
      return gone.length
    })
  }
  return { removed }
})
