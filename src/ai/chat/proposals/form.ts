// A form on a web site. An agent fills it in, a person looks it through and has it sent, or goes on there by hand. The
// answer that proposes it carries it, and what came of it stands below: the chat itself says what is still open.
import { createStore } from 'zustand/vanilla'
import type { BrowserAction, BrowserReply } from '../../../../supabase/functions/_brain/rules/wire.ts'
import type { Message, MessageAgent } from '../../../messaging/index.ts'
import { errorText } from '../../../ui/errorText.ts'
import { hapticConfirm } from '../../../ui/index.ts'
import { type ProposalRoom, whileAtWork } from './room.ts'

/** `opened`: the person has been on the site since the last reply. */
export type FormAction = { stage: 'proposal'; draft: BrowserAction } | (BrowserReply & { opened?: boolean })
type HumanStep = Extract<BrowserReply, { stage: 'human_required' }>

type State = {
  /** The message that proposes it. */
  proposedBy: Pick<Message, 'id' | 'createdAt'> | null
  action: FormAction | null
  isBusy: boolean
  /** Asked whether it is to be sent. */
  isConfirming: boolean
}

const KIND = 'browserAction'
const OUTCOME = 'browser-operator'
const STATUS = 'browser-operator-status'

/** The newest form that nobody has seen to yet; somebody else may be about it. */
export function openForm(messages: readonly Message[], userId: string): Message | undefined {
  const at = messages.findLastIndex(({ browserAction }) => browserAction)
  const isTaken = messages
    .slice(at + 1)
    .some(({ agent, senderId }) => agent?.id === OUTCOME || (agent?.id === STATUS && senderId !== userId))
  return at < 0 || isTaken ? undefined : messages[at]
}

export type BrowserForm = ReturnType<typeof createBrowserForm>

export function createBrowserForm(
  room: ProposalRoom,
  /** Shows a page in the system's browser, and ends when the person is back in the window. */
  visit: (url: string) => Promise<void>,
) {
  const { place, data, messenger, showAlert, t } = room
  const { roomId, userId } = place
  const nothing: State = { proposedBy: null, action: null, isBusy: false, isConfirming: false }
  const store = createStore<State>(() => nothing)
  const { getState, setState } = store
  let decidedUntil: string | undefined

  const agent = (id: string, emoji = '🌐'): MessageAgent => ({
    id,
    name: 'Browser Agent',
    role: t('browserAction.title'),
    emoji,
    ...(!id.endsWith('activity') && { model: { kind: 'tool', provider: 'ruvo', id: 'browser' } }),
  })
  const say = async (id: string, text: string, emoji?: string) => {
    if (place.scope.current()) await messenger.sendAgentText(roomId, text, agent(id, emoji)).catch(() => {})
  }
  const alert = (error: unknown) => {
    if (place.current()) showAlert(t('browserAction.error'), errorText(error, t('aiRoom.errorHint')))
  }

  function look() {
    const { messages, history } = messenger.store.getState()
    if (decidedUntil === undefined || history[roomId]?.hasLater) return
    const found = openForm(messages[roomId] ?? [], userId)
    const message = found && found.createdAt > decidedUntil ? found : undefined
    const { proposedBy, action } = getState()
    if (message?.id === proposedBy?.id) return
    // one that was just decided stays until its outcome stands in the chat
    if (!message && proposedBy && found?.id === proposedBy.id && action) return
    setState({
      ...nothing,
      isBusy: getState().isBusy,
      ...(message?.browserAction && {
        proposedBy: message,
        action: { stage: 'proposal', draft: message.browserAction },
      }),
    })
  }

  /** Whatever becomes of it now, it isn't offered anew. */
  async function decide({ createdAt }: Pick<Message, 'createdAt'>) {
    decidedUntil = createdAt
    await data.decideProposals(userId, roomId, KIND, createdAt).catch(() => {})
  }

  async function take(proposedBy: Pick<Message, 'id' | 'createdAt'>, reply: BrowserReply, byHand: boolean) {
    const isShown = getState().proposedBy?.id === proposedBy.id
    if (isShown) setState({ action: reply, isConfirming: false })
    if (reply.stage === 'human_required') return say(STATUS, t('browserAction.humanRequired'))
    if (reply.stage === 'ready') return say(STATUS, t('browserAction.ready'))
    await decide(proposedBy)
    hapticConfirm()
    const outcome =
      reply.stage === 'submitted' ? 'submitted' : byHand ? 'manualCompletedMessage' : 'uncertain'
    await say(OUTCOME, t(`browserAction.${outcome}`))
  }

  /** One step at a time. */
  async function step(text: string, work: () => Promise<BrowserReply>, byHand = false) {
    const { proposedBy, isBusy } = getState()
    if (!proposedBy || isBusy) return
    setState({ isBusy: true })
    try {
      await take(proposedBy, await whileAtWork(room, agent('browser-operator-activity'), text, work), byHand)
    } catch (error) {
      const words = `${t('browserAction.error')}. ${errorText(error, t('aiRoom.errorHint'))}`
      void say('browser-operator-error', words, '⚠️')
      alert(error)
    } finally {
      setState({ isBusy: false })
    }
  }

  const humanStep = (): HumanStep | undefined => {
    const { action } = getState()
    return action?.stage === 'human_required' ? action : undefined
  }

  async function resume() {
    const asked = humanStep()
    if (!asked) return
    const { confirmationToken, humanMode } = asked
    await step(
      t('browserAction.preparing'),
      () => data.resumeBrowserAction(roomId, confirmationToken),
      humanMode === 'submission',
    )
  }

  return {
    store,
    resume,

    async prepare() {
      const { action, proposedBy } = getState()
      if (action?.stage !== 'proposal' || !proposedBy) return
      await step(t('browserAction.preparing'), () =>
        data.prepareBrowserAction(roomId, action.draft, proposedBy.id),
      )
    },

    confirm: (isConfirming: boolean) => {
      if (!getState().isBusy) setState({ isConfirming })
    },

    async submit() {
      const { action, proposedBy } = getState()
      if (action?.stage !== 'ready' || !proposedBy) return
      await step(`${t('browserAction.submit')}…`, async () => {
        await decide(proposedBy)
        return data.submitBrowserAction(roomId, action.confirmationToken)
      })
    },

    /** The agent goes on by itself once the person is back; only they know whether they have sent the form. */
    async openSite() {
      const asked = humanStep()
      if (!asked || getState().isBusy) return
      setState({ action: { ...asked, opened: true } })
      try {
        await visit(asked.liveViewUrl)
      } catch (error) {
        setState({ action: asked })
        return alert(error)
      }
      const isSame = humanStep()?.confirmationToken === asked.confirmationToken
      if (isSame && asked.humanMode !== 'submission') await resume()
    },

    async close() {
      const { action, proposedBy, isBusy } = getState()
      if (!action || !proposedBy || isBusy) return
      setState(nothing)
      void decide(proposedBy)
      if (action.stage === 'submitted' || action.stage === 'uncertain') return
      if ('confirmationToken' in action) {
        void data.cancelBrowserAction(roomId, action.confirmationToken).catch(() => {})
      }
      await say(OUTCOME, 'Операция передачи показаний отменена.')
    },

    /** While the room is on the screen. */
    show(): () => void {
      if (decidedUntil === undefined) {
        void data
          .proposalsDecidedUntil(userId, roomId, KIND)
          .catch(() => '')
          .then((until) => {
            decidedUntil ??= until
            look()
          })
      }
      look()
      return messenger.store.subscribe((next, before) => {
        if (next.messages[roomId] !== before.messages[roomId]) look()
      })
    },
  }
}
