import { forCallers } from '../_platform/function.ts'

/** No computer registers for push messages: an open page hears of a call by itself. */
export default forCallers(async () => ({}))
