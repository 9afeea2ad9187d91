/*
 * Tests which proposed form counts as open, and then the way of a form through its steps. The
 * second part runs the real `createBrowserForm` against a made-up room: `open` queues the
 * service's replies, shows the form and prepares it, so each of those tests starts from the first
 * reply. They then compare the stage, the calls made and the words said.
 */
import { expect, test, vi } from 'vitest'
import { createStore } from 'zustand/vanilla'
import type { BrowserReply } from '../../../../supabase/functions/_brain/rules/wire.ts'
import type { Message } from '../../../messaging/index.ts'
import { createBrowserForm, openForm } from './form.ts'
import type { ProposalRoom } from './room.ts'

const draft = {
  kind: 'utility_submission',
  provider: 'Вода',
  siteUrl: 'https://a.b',
  siteTitle: '',
  fields: [],
}
/**
 * The id doubles as the creation time. The times are compared as strings, so `1` comes before `2`.
 */
const message = (id: string, more: object): Message =>
  ({ id, createdAt: id, senderId: 'anna', ...more }) as unknown as Message
const proposal = message('1', { browserAction: draft })
const by = (agentId: string, senderId = 'anna') => message('2', { senderId, agent: { id: agentId } })

// The position in the list matters as well as the agent: an outcome counts when it comes after the
// newest proposal, whoever sent it. A status closes the form just for people other than its
// sender.
test.each<[string, Message[], boolean]>([
  ['its proposal alone', [proposal], true],
  ['one’s own steps', [proposal, by('browser-operator-status')], true],
  ['the steps of somebody else', [proposal, by('browser-operator-status', 'boris')], false],
  ['its outcome', [proposal, by('browser-operator', 'boris')], false],
  ['the outcome of an earlier one', [by('browser-operator'), proposal], true],
])('a form is open by %s: %3$s', (_, messages, isOpen) => expect(!!openForm(messages, 'anna')).toBe(isOpen))

const site = { siteUrl: 'https://a.b', siteTitle: '', fields: [], confirmationToken: 'token' }
const ready: BrowserReply = { ...site, stage: 'ready', screenshot: '', mimeType: 'image/png' }
const human: BrowserReply = { ...site, stage: 'human_required', liveViewUrl: 'https://live' }

/** A room in which a form is proposed; `replies` are what the service says to each step. */
async function open(...replies: (BrowserReply | Error)[]) {
  const store = createStore<object>(() => ({ messages: { room: [proposal] }, history: {} }))
  const asked: string[] = []
  const said: string[] = []
  // All four calls draw on one queue, so replies go out in the order of the calls, whichever step
  // asks. An `Error` in the queue is thrown, which stands for a failed request.
  const ask = (name: string) => async () => {
    asked.push(name)
    const reply = replies.shift()!
    if (reply instanceof Error) throw reply
    return reply
  }
  // Each visit to the site stays pending until `comeBack` resolves it, so a test decides when the
  // person returns.
  const visits: (() => void)[] = []
  const room = {
    t: (key: string) => key.split('.').at(-1),
    place: { userId: 'anna', roomId: 'room', current: () => true, scope: { current: () => true } },
    data: {
      // An empty string sorts before `1`, so the proposal counts as not yet decided.
      proposalsDecidedUntil: async () => '',
      decideProposals: async () => {},
      prepareBrowserAction: ask('prepare'),
      submitBrowserAction: ask('submit'),
      resumeBrowserAction: ask('resume'),
      cancelBrowserAction: ask('cancel'),
    },
    messenger: {
      store,
      deleteMessages: async () => {},
      sendAgentText: async (_: string, text: string, { id }: { id: string }) => {
        // Lines from the activity agent are left out, so `said` holds the reports on how a step
        // ended.
        if (!id.endsWith('activity')) said.push(text)
      },
    },
    showAlert: () => {},
  } as unknown as ProposalRoom
  const form = createBrowserForm(room, () => new Promise((resolve) => visits.push(resolve)))
  form.show()
  const stage = () => form.store.getState().action?.stage
  // The form appears after `proposalsDecidedUntil` has answered. Without this wait `prepare` would
  // find no proposal and return without a call.
  await vi.waitFor(() => expect(stage()).toBe('proposal'))
  await form.prepare()
  return { form, stage, asked, said, comeBack: () => visits.splice(0).forEach((resolve) => resolve()) }
}

test('a form is sent once somebody has seen it filled in, and a try that failed can be repeated', async () => {
  const { form, stage, asked, said } = await open(ready, new Error('нет связи'), {
    ...site,
    stage: 'submitted',
  })
  form.confirm(true)
  await form.submit()
  // The failure leaves both stage and confirmation as they were, so the second `submit` needs no
  // new `confirm`.
  expect([stage(), form.store.getState().isConfirming]).toEqual(['ready', true])
  await form.submit()
  expect([stage(), asked]).toEqual(['submitted', ['prepare', 'submit', 'submit']])
  expect(said).toEqual(['ready', 'error. нет связи', 'submitted'])
})

test('the agent goes on once when its person is back, however often they opened the site', async () => {
  const { form, stage, asked, comeBack } = await open(human, ready)
  void form.openSite()
  void form.openSite()
  await Promise.resolve()
  // Both visits are still pending, so nothing may have been resumed yet.
  expect(asked).toEqual(['prepare'])
  // Ends both visits at once. The first one resumes and marks the form busy, which makes the
  // second one's step return early; hence a single `resume` below.
  comeBack()
  await vi.waitFor(() => expect(stage()).toBe('ready'))
  expect(asked).toEqual(['prepare', 'resume'])
})

test('whoever sends the form by hand says so themselves', async () => {
  const { form, asked, said, comeBack } = await open(
    { ...human, humanMode: 'submission' },
    { ...site, stage: 'uncertain' },
  )
  const visiting = form.openSite()
  comeBack()
  await visiting
  // In submission mode coming back isn't enough: the form can't know whether it was sent, so it
  // waits for an explicit `resume`.
  expect(asked).toEqual(['prepare'])
  await form.resume()
  // The reply was `uncertain`, but after a submission by hand the room gets the message for that
  // case instead.
  expect(said.at(-1)).toBe('manualCompletedMessage')
})
