/*
 * Calls the media and social edge functions and turns their answers into either a plain reply or a
 * thrown error. Two thin callers do the request and the checks; the named actions build on them,
 * adding the fields a request needs. Callers therefore get a usable reply or an exception, and
 * never have to look at the client's own error field.
 */
import type { SupabaseClient } from '@supabase/supabase-js'
import type { BrainRoomMediaRequest } from '../../../supabase/functions/_brain/rules/wire.ts'
import { statusOf } from '../../service/errors.ts'
import { throwIfCancelled } from './cancelled.ts'
import { finishMediaJob } from './media/progress.ts'
import { brainStatusText, describeRunFailure } from './statusText.ts'

type Reply = Record<string, unknown>
export type BrainActions = ReturnType<typeof createBrainActions>

/** The two functions beside `ai-agent-run`: for films that were made, and for what is published elsewhere. */
export function createBrainActions({ functions }: Pick<SupabaseClient, 'functions'>) {
  // Errors are worded for the given locale. A cancelled signal throws before anything is sent.
  async function callMediaAction(body: object, locale: string, signal?: AbortSignal): Promise<Reply> {
    throwIfCancelled(signal)
    const { data, error } = await functions.invoke<Reply>('ai-media-action', { body, signal })
    // Asked again because the cancelling may have come during the request. It stands before the
    // error check, so that a cancelled call is told as cancelled and not as a failed run.
    throwIfCancelled(signal)
    if (error) {
      // Without a usable status the number is 0.
      throw new Error(describeRunFailure((error as Error).message, Number(statusOf(error)) || 0, locale))
    }
    if (!data || typeof data !== 'object') throw new Error(brainStatusText(locale, 'incomplete'))
    return data
  }

  async function callSocialAction(body: object, signal?: AbortSignal): Promise<Reply> {
    const { data, error } = await functions.invoke<Reply>('ai-social-action', { body, signal })
    if (error) throw new Error((error as Error).message || 'Не удалось выполнить действие с публикацией')
    if (!data) throw new Error('Сервис публикаций вернул пустой ответ')
    // A call can succeed and still carry a refusal in its body, which must count as a failure too.
    if (typeof data['error'] === 'string') throw new Error(data['error'])
    return data
  }

  return {
    callMediaAction,
    callSocialAction,

    async markGeneratedVideoDelivered({
      conversationId,
      jobId,
      locale,
    }: {
      conversationId: string
      jobId: string
      locale: string
    }) {
      // No signal is passed, so this report can't be cancelled from here.
      const reply = await callMediaAction({ action: 'delivered', conversationId, jobId }, locale)
      if (reply['ok'] !== true) throw new Error(brainStatusText(locale, 'incomplete'))
      // Comes last on purpose: the job is finished on this side only once the service has
      // confirmed the delivery. If the call throws or ok isn't true, it isn't marked.
      finishMediaJob(conversationId, jobId)
    },

    /** A task asked for a file of the room that this page can't supply. */
    async failRoomMediaUpload(
      roomId: string,
      { projectId, requestId, taskId }: BrainRoomMediaRequest,
      failureStage = 'restore',
    ) {
      // The request's ids go out under other names: requestId as roomMediaRequestId and taskId as
      // runtimeTaskId. The reply isn't returned, but a failed call still throws to the caller.
      await callSocialAction({
        action: 'fail_media',
        projectId,
        roomId,
        roomMediaRequestId: requestId,
        runtimeTaskId: taskId,
        failureStage,
      })
    },
  }
}
