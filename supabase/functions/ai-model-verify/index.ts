import { noteModels } from '../_brain/model/available.ts'
import { forCallers, Refusal, tellingRefusals, text } from '../_platform/function.ts'

export default forCallers(
  tellingRefusals(async ({ body, platform }) => {
    await noteModels(platform)
    const [model] = await platform.query<{ modelId: string; status: string; available: boolean }>(
      'select id as "modelId", availability_status as status, available from public.llm_models where id = $1',
      [text(body, 'modelId')],
    )
    if (!model) throw new Refusal(400, 'Такой модели нет.')
    return model
  }),
)
