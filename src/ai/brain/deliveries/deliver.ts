/*
 * Takes a finished text or picture to its room: asks the service whether it is there already, and
 * posts it through the messenger if it isn't. The queues decide when reading and sending happen;
 * the functions here say how. Each delivery takes the scope of the signed-in account at its start
 * and compares it again between steps, so a change of account ends it with an error. Texts are
 * also confirmed with the service after posting, and are waited for until the chat shows them.
 */
import type { SupabaseClient } from '@supabase/supabase-js'
import type { BrainImageResult } from '../../../../supabase/functions/_brain/rules/wire.ts'
import type { Messenger } from '../../../messaging/index.ts'
import { answer } from '../../../service/requests.ts'
import type { AiRoomRuns } from '../runs.ts'
import { BrainImageDeliveries, BrainTextDeliveries, type TextDeliveryState } from './queues.ts'
import { type BrainTextResult, generatedImageAttachment } from './results.ts'

export type BrainDeliver = ReturnType<typeof createBrainDeliver>

const changed = () => new Error('brain_delivery_session_changed')
/**
 * What the service would answer for a text that isn't in the chat, used when the caller knows that
 * already.
 */
const MISSING: TextDeliveryState = { enabled: true, delivered: false, messageId: null }

/** Puts results of agents into their room, each once, whoever else tries the same. */
export function createBrainDeliver({
  client,
  messenger,
  runs,
}: {
  client: SupabaseClient
  messenger: Pick<
    Messenger,
    'store' | 'refreshConversationMessages' | 'postAgentResult' | 'sendAgentAttachment'
  >
  runs: AiRoomRuns
}) {
  const texts = new BrainTextDeliveries()
  const images = new BrainImageDeliveries()
  const scopeOf = () => {
    const { actorId } = messenger.store.getState()
    const scope = runs.forActor(actorId ?? '')
    if (!scope.current()) throw changed()
    return scope
  }

  // A request that fails becomes null and then throws, as does an answer without `delivered`, or
  // with a message id for something undelivered. Whoever gets a state may rely on it; doubt never
  // leads to a second post.
  async function stateOf(name: 'text' | 'image', room: string, id: string): Promise<TextDeliveryState> {
    const wanted = name === 'text' ? { p_task_id: id } : { p_operation_id: id }
    const state = await answer<Partial<TextDeliveryState> | null>(
      client.rpc(`brain_${name}_delivery_state`, { p_conversation_id: room, ...wanted }),
    ).catch(() => null)
    const { delivered, messageId = null, enabled = true } = state ?? {}
    if (typeof delivered !== 'boolean' || (!delivered && messageId))
      throw new Error('brain_delivery_unavailable')
    return { delivered, messageId, enabled }
  }

  return {
    /**
     * `isMissing`: the service has just said so, and isn't asked again. Should another page have been faster since, the
     * service takes no second message.
     */
    async deliverBrainText(
      roomId: string,
      result: BrainTextResult,
      isMissing = false,
    ): Promise<'delivered' | 'legacy'> {
      const scope = scopeOf()
      const check = () => {
        if (!scope.current()) throw changed()
      }
      /** The row comes by itself, or through a reload of the chat; one that has expired is in the chat no more. */
      async function untilVisible({ delivered, messageId }: TextDeliveryState) {
        const isVisible = () =>
          messenger.store.getState().messages[roomId]?.some(({ id }) => id === messageId)
        // Nothing to wait for: the text isn't posted yet, has no message any more, or is on the
        // page.
        if (!delivered || !messageId || isVisible()) return
        await messenger.refreshConversationMessages(roomId)
        check()
        // somebody who reads further up comes to it on the way down
        if (isVisible() || messenger.store.getState().history[roomId]?.hasLater) return
        // The reload didn't bring the message, so the service is asked once more.
        const again = await stateOf('text', roomId, result.taskId)
        check()
        // Delivered but without an id means that the message has expired meanwhile, which is fine.
        // With an id it should have been visible, so this counts as a failure.
        if (!again.delivered || again.messageId) throw new Error('brain_delivery_not_visible')
      }
      const read = async () => {
        const state = await stateOf('text', roomId, result.taskId)
        check()
        await untilVisible(state)
        return state
      }
      // `MISSING` replaces only the first look, so the queue goes straight to sending; the check
      // after sending asks the service in any case.
      return texts.deliver(roomId, result, {
        scope,
        read: isMissing ? async () => MISSING : read,
        async send() {
          const { text, agent, taskId, browserAction } = result
          await messenger.postAgentResult(roomId, text, agent, taskId, browserAction)
          check()
          // Posting without an error isn't enough: the text counts as delivered once the service
          // says so and the chat shows it.
          const { delivered } = await read()
          if (!delivered) throw new Error('brain_delivery_unconfirmed')
        },
      })
    },

    async deliverBrainImage(roomId: string, image: BrainImageResult): Promise<void> {
      const scope = scopeOf()
      return images.deliver(roomId, image, {
        scope,
        async read(room, operationId) {
          const state = await stateOf('image', room, operationId)
          // The picture is in the chat already and only this page may lack it, so a reload that
          // fails is ignored and the delivery still succeeds.
          if (scope.current() && state.delivered && state.messageId) {
            await messenger.refreshConversationMessages(room).catch(() => {})
          }
          return state
        },
        materialize: generatedImageAttachment,
        send: (room, attachment, agent, operationId) =>
          messenger.sendAgentAttachment(room, attachment, agent, { operationId }),
      })
    },
  }
}
