import { noteModels } from '../_brain/model/available.ts'
import { forService } from '../_platform/function.ts'

/** Called by the clock: the operator may have connected another model, and a key may have ended. */
export default forService(async ({ platform }) => {
  await noteModels(platform)
  return {}
})
