/*
 * Changes people make to a room's Brain: the status of a memory, a question left waiting, and when
 * its workflow starts. Each method checks or cleans its input, calls one database function and
 * waits for the answer. The memory and question commands also compare the reply with what was
 * sent, so a reply that doesn't match counts as a failure. The two that set a trigger or a
 * schedule then drop the room's cached overview.
 */
import type { RoomWorkflowTrigger } from '../../../../supabase/functions/_brain/rules/forms.ts'
import { roomScheduleOptions } from '../../../../supabase/functions/_brain/rules/schedule.ts'
import { answer } from '../../../service/requests.ts'
import type { AiDataFoundation } from '../foundation/index.ts'
import type { RoomMemoryCommand, RoomMemoryReceipt } from '../records/index.ts'
import { isText, rowOf } from '../rows/index.ts'

const REPLY_MS = 10_000
const NO_TIMES = 'A timezone and at least one schedule time are required'

/**
 * `[' 18:00', '09:00', '', '09:00']` becomes `['09:00', '18:00']`. Sorting comes before the cut to
 * 24, so the earliest are kept; it compares text, which follows the clock only if hours have two
 * digits.
 */
const cleanTimes = (times: readonly string[] = []) =>
  [...new Set(times.map((time) => time.trim()).filter(Boolean))].toSorted().slice(0, 24)
const cleanZone = (timezone = '') => timezone.trim().slice(0, 80)

/** The service's word that a memory now stands as it was told. */
export function readMemoryReceipt(reply: unknown, command: RoomMemoryCommand): RoomMemoryReceipt {
  const { memoryId, conversationId, commandId, version, status, updatedAt } = rowOf(reply) ?? {}
  const { expectedVersion } = command
  // With `expectedVersion` 4 the reply may say 4 or 5: the memory already stood so, or this
  // command moved it on by one. Any other version, another command's id or an unreadable date
  // makes the receipt invalid.
  const isConfirmed =
    memoryId === command.memoryId &&
    conversationId === command.conversationId &&
    commandId === command.commandId &&
    status === command.status &&
    (version === expectedVersion || version === expectedVersion + 1) &&
    isText(updatedAt) &&
    !Number.isNaN(Date.parse(updatedAt))
  if (!isConfirmed) throw new Error('brain_memory_receipt_invalid')
  return {
    memoryId: command.memoryId,
    conversationId: command.conversationId,
    commandId: command.commandId,
    status: command.status,
    version,
    updatedAt,
  }
}

/** What people change of a room's Brain. */
export function createBrainCommands({ backend, asker, overviews }: AiDataFoundation) {
  // Called inside the methods and not on creation, so the commands can be built without a backend
  // and fail only when used.
  const automation = () => {
    if (!backend) throw new Error('Room automation requires a connected backend')
    return backend
  }

  return {
    async setRoomMemoryStatus(userId: string, command: RoomMemoryCommand): Promise<RoomMemoryReceipt> {
      if (!backend) throw new Error('Room Brain storage is not connected')
      // The caller names the person the change is meant for. If another account has signed in
      // since, nothing is sent.
      if (!userId || asker().id !== userId) throw new Error('brain_memory_forbidden')
      const reply = await answer(
        backend.rpc('change_ai_room_memory_status', {
          target_conversation_id: command.conversationId,
          target_memory_id: command.memoryId,
          target_expected_version: command.expectedVersion,
          target_status: command.status,
          target_command_id: command.commandId,
        }),
        REPLY_MS,
        'brain_memory_reply_unconfirmed',
      )
      return readMemoryReceipt(reply, command)
    },

    async closeWaitingQuestion(question: {
      conversationId: string
      taskId: string
      questionId: string
      version: number
      commandId: string
    }): Promise<void> {
      if (!backend) throw new Error('brain_unavailable')
      const reply = await answer<{ taskId?: string; status?: string } | null>(
        backend.rpc('cancel_ai_room_question_task', {
          p_conversation_id: question.conversationId,
          p_task_id: question.taskId,
          p_question_id: question.questionId,
          p_question_version: question.version,
          p_command_id: question.commandId,
        }),
        REPLY_MS,
        'brain_control_reply_unconfirmed',
      )
      // An answer alone isn't enough: it must name this task and say `cancelled`. A null reply
      // fails here too.
      if (reply?.taskId !== question.taskId || reply.status !== 'cancelled')
        throw new Error('brain_invalid_control_receipt')
    },

    async setRoomWorkflowTrigger(roomId: string, trigger: RoomWorkflowTrigger): Promise<void> {
      const client = automation()
      const { type, enabled } = trigger
      const timezone = cleanZone(trigger.timezone)
      const times = cleanTimes(trigger.times)
      const event = (trigger.event ?? '').trim().slice(0, 160)
      // Only the chosen type's own fields are required. A schedule with times but no timezone is
      // refused, while an event trigger may leave both empty.
      if (type === 'schedule' && !(timezone && times.length)) throw new Error(NO_TIMES)
      if (type === 'event' && !event) throw new Error('An event trigger is required')
      // The cleaned values are sent, not the caller's. The schedule options are spread last and
      // would win over a field of the same name.
      await answer(
        client.rpc('configure_ai_room_workflow_trigger', {
          target_conversation_id: roomId,
          target_enabled: enabled,
          target_trigger: { type, event, timezone, times, ...roomScheduleOptions(trigger) },
        }),
      )
      // Reached only once the service has accepted the change; after a failure the cached overview
      // stays, as it should still hold.
      overviews.forget(roomId)
    },

    async setRoomWorkflowSchedule(
      roomId: string,
      schedule: { enabled: boolean; timezone: string; times: readonly string[] },
    ): Promise<void> {
      const timezone = cleanZone(schedule.timezone)
      const times = cleanTimes(schedule.times)
      // Checked before `automation()`, so bad input gives this error even without a backend. It
      // applies when switching off as well: `enabled: false` still needs a timezone and a time.
      if (!timezone || !times.length) throw new Error(NO_TIMES)
      await answer(
        automation().rpc('configure_ai_room_automation', {
          target_conversation_id: roomId,
          target_enabled: schedule.enabled,
          target_timezone: timezone,
          target_times: times,
        }),
      )
      overviews.forget(roomId)
    },
  }
}
