import type { AiRunResult, BrainImageResult } from '../../../../supabase/functions/_brain/rules/wire.ts'
import type { CallAgentRun } from '../call.ts'

export type SavedImage = NonNullable<AiRunResult['imageResults']>[number]
export type SavedImagePage = { items: readonly SavedImage[]; nextCursor: string | null }
type Place = { conversationId: string; locale: string; signal: AbortSignal }

/** Pictures that agents have made and that stand in no chat yet: the service keeps them until then. */
export function createSavedImages(call: CallAgentRun) {
  return {
    async listDurableImageResults({
      conversationId,
      locale,
      signal,
      cursor,
    }: Place & { cursor: string | null }): Promise<SavedImagePage> {
      const { imageResults: items, nextImageCursor: nextCursor = null } = await call(
        {
          conversationId,
          prompt: '',
          runtimeDecision: 'inspect_image_results',
          ...(cursor && { imageCursor: cursor }),
        },
        locale,
        signal,
      )
      // a page that leads nowhere new would be read for ever
      const leadsOn =
        !nextCursor || (nextCursor === items?.at(-1)?.operationId && nextCursor > (cursor ?? ''))
      if (!items || !leadsOn) throw new Error('brain_image_page_invalid')
      return { items, nextCursor }
    },

    /** Null when it stands in the chat by now. */
    async readDurableImageResult({
      conversationId,
      locale,
      signal,
      taskId,
      operationId,
    }: Place & SavedImage): Promise<BrainImageResult | null> {
      const { imageResult } = await call(
        {
          conversationId,
          prompt: '',
          runtimeDecision: 'read_image_result',
          runtimeTaskId: taskId,
          operationId,
        },
        locale,
        signal,
      )
      if (imageResult?.operationId === operationId) {
        const { delivered, image } = imageResult
        if (delivered) return null
        if (image?.sourceOperationId === operationId) return image
      }
      throw new Error('brain_image_result_invalid')
    },
  }
}
