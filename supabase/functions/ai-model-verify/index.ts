/*
 * Checks one model by its id and answers with its row; `noteModels` has to finish first, since the
 * select reads the table only after it.
 */
import { noteModels } from '../_brain/model/available.ts'
import { forCallers, Refusal, tellingRefusals, text } from '../_platform/function.ts'
import { countTrial } from '../_services/rights.ts'

export default forCallers(
  tellingRefusals(async ({ body, caller, platform }) => {
    const id = text(body, 'modelId')
    await countTrial(platform, caller.id)
    await noteModels(platform, id)
    const [model] = await platform.query<{ modelId: string; status: string; available: boolean }>(
      'select id as "modelId", availability_status as status, available from public.llm_models where id = $1',
      [id],
    )
    // An unknown id shows only here, once `countTrial` has already run.
    if (!model) throw new Refusal(400, 'Такой модели нет.')
    return model
  }),
)
