import { forCallers } from '../_platform/function.ts'

/** No computer registers for push messages, and the preview would be the plain text of a sealed message: it is not read. */
export default forCallers(async () => ({}))
