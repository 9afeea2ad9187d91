import { forCallers } from '../_platform/function.ts'

/** Bots and channels are not offered here yet, which hides them in the page. */
export default forCallers(async ({ body }) =>
  body['method'] === 'capabilities'
    ? { ok: true, result: { enabled: false } }
    : { ok: false, error: { code: 'PLATFORM_DISABLED', message: 'Боты и каналы пока не подключены.' } },
)
