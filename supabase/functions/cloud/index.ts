import { Refusal } from '../_platform/function.ts'
import { inEnvelope } from '../_cloud/envelope.ts'

/** What is asked by a plain address: files, and all that bots' own programs do. */
export default inEnvelope(
  async () => {
    throw new Refusal(404, 'По этому адресу ничего нет.')
  },
  { trueStatus: true },
)
