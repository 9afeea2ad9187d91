// All that agents show between the messages and the composer, in every state.
import { useState, type ReactNode } from 'react'
import {
  AiThinkingRow,
  ApprovalMessageCard,
  AutomationStatusCard,
  BrainTaskCard,
  InputChoiceMessageCard,
  QuestionCards,
  type QuestionAttachments,
} from '../../ai/chat/cards/index.ts'
import type { BrainTaskCardProps } from '../../ai/chat/cards/task/BrainTaskCard.tsx'
import { useTranslation } from '../../i18n/index.ts'
import type { Message } from '../../messaging/index.ts'
import { usePreferences } from '../../page/preferences/index.ts'
import { ChatWallpaper } from '../../ui/brand/ChatWallpaper.tsx'
import { useAppAlert } from '../../ui/index.ts'
import css from './AiCardsPage.module.css'
import { proposalStates } from './proposalStates.tsx'

/**
 * These types are taken from the card's own props, so a change to what the card accepts shows up
 * here as a type error instead of a silently outdated sample.
 */
type Snapshot = BrainTaskCardProps['snapshot']
/**
 * `inputRequest` may be absent from a snapshot; NonNullable leaves the shape of a question that is
 * there, which `question()` below has to return in full.
 */
type Question = NonNullable<Snapshot['inputRequest']>
type Runtime = Snapshot['runtime']

/**
 * For callbacks that a card needs but that should change nothing on this page.
 */
const nothing = () => {}

/**
 * Sample texts, and at the same time the type that the English set has to satisfy. `past`, `all`
 * and `trial` are pairs of label and description, taken apart by position when the options are
 * built, so their order matters.
 */
const russian = {
  goal: 'Сравнить весенний запуск с планом на осень',
  letter: 'Письмо о предзаказе для 2 140 покупателей',
  who: 'Кому отправить письмо о предзаказе?',
  past: ['Покупателям прошлых коллекций', '2 140 адресов, чаще всего открывают письма'],
  all: ['Всем подписчикам', '6 870 адресов, часть давно не заходила'],
  trial: ['Сначала пробной группе', '500 адресов, остальным через день'],
  why: 'Собрать адреса, написать письмо и две темы, проверить ссылки, отправить в четверг в 10:00.',
  send: 'Отправить письмо через «Почта · Магазин»',
  final: 'Письмо уйдёт 2 140 покупателям. Отозвать его будет нельзя.',
  done: 'Письмо отправлено в 10:00, доставлено **2 131** адресату. Девять адресов больше не существуют.\n\n- Открыли: 64 %\n- Перешли в магазин: 312 человек',
  long: 'Подготовить рекламную кампанию осенней коллекции: письма подписчикам, объявления, посты и расписание публикаций на шесть недель вперёд с учётом праздников',
  spent: 'Бюджет задачи исчерпан. Увеличьте его, чтобы продолжить.',
  step: 'Заказы и расходы весеннего запуска',
  photo: 'Какое фото поставить на обложку?',
  status:
    'Отчёт о рекламе: включена.\nРасписание: 09:00, 18:30 · Europe/Moscow.\nЗа последние 24 часа: успешно обработано 2',
}
/**
 * `typeof russian` makes a missing or misspelt key a type error, so a text added to one language
 * has to be added to the other. The pairs are typed as plain string arrays, which means their
 * length is not checked.
 */
const english: typeof russian = {
  goal: 'Compare the spring launch with the plan for autumn',
  letter: 'Pre-order letter to 2,140 customers',
  who: 'Who should get the pre-order letter?',
  past: ['Customers of earlier collections', '2,140 addresses that open letters most often'],
  all: ['All subscribers', '6,870 addresses, some not seen for long'],
  trial: ['A trial group first', '500 addresses, the rest a day later'],
  why: 'Collect addresses, write the letter and two subjects, check the links, send on Thursday at 10:00.',
  send: 'Send a letter through “Mail · Shop”',
  final: 'The letter goes to 2,140 customers. It can’t be taken back.',
  done: 'The letter went out at 10:00 and reached **2,131** people. Nine addresses no longer exist.\n\n- Opened: 64 %\n- Went to the shop: 312 people',
  long: 'Prepare the advertising campaign for the autumn collection: letters to subscribers, ads, posts and a publishing schedule for six weeks ahead that respects the holidays',
  spent: 'The task’s budget is used up. Raise it to go on.',
  step: 'Orders and costs of the spring launch',
  photo: 'Which photo goes on the cover?',
  status:
    'Advertising report: on.\nSchedule: 09:00, 18:30 · Europe/Moscow.\nIn the last 24 hours: 2 runs completed',
}

/**
 * Builds a picture in memory, so the photo samples need neither files nor network. The SVG has to
 * be encoded because it holds quotes, spaces and percent signs; a raw "60% 80%" would be read as
 * the start of an escape in a data URL. The hue colours both the background and the circle, for
 * example 20 for an orange tone.
 */
const drawing = (hue: number) =>
  `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="160" height="120"><rect width="160" height="120" fill="hsl(${hue} 60% 80%)"/><circle cx="80" cy="70" r="34" fill="hsl(${hue} 50% 55%)"/></svg>`)}`
/**
 * Keyed by the ids that options name in `attachmentIds`, so an id changed here must be changed in
 * the "With photos" state too. The hue is `index * 120 + 20`: 'one' gets 20 and 'two' gets 140.
 * 'film' is the video and has no `localUri`, which shows a card without a local picture; its
 * 125,000 ms are 2 minutes 5 seconds. The cast is needed because only some of a message's fields
 * are filled in.
 */
const attachments: QuestionAttachments = new Map(
  ['one', 'two', 'film'].map((id, index) => [
    id,
    {
      id,
      kind: id === 'film' ? 'video' : 'image',
      attachment: {
        id,
        kind: 'image',
        mimeType: '',
        durationMs: 125_000,
        ...(id !== 'film' && { localUri: drawing(index * 120 + 20) }),
      },
    } as Message,
  ]),
)

/**
 * Puts a caption over one sample, so that each state can be found by name on the board.
 */
const State = ({ name, children }: { name: string; children: ReactNode }) => (
  <div className={css.state}>
    <h2>{name}</h2>
    {children}
  </div>
)

/**
 * Builds every sample from a few factories: `runtime` and `question` supply complete defaults,
 * `task` wraps them in a card, and each state below passes only what makes it different. Nothing
 * is fetched or sent by the handlers defined here; they toggle local state, open an alert or do
 * nothing.
 */
export default function AiCardsPage() {
  const { language } = useTranslation()
  const { theme } = usePreferences()
  const { showAlert } = useAppAlert()
  // Shared by the whole board: answering in one card makes busy all task cards that don't set
  // `busy` themselves, as well as the questions of three tasks at the end.
  const [isSending, setIsSending] = useState(false)
  // Any language other than Russian falls back to the English texts.
  const say = language === 'ru' ? russian : english

  // By default a fifth of the budget is spent, 0.2 of 1. `more` is spread last and shallowly, so a
  // given `usage` replaces the whole object; the state with the used-up budget passes a cost of 1
  // to reach the limit exactly.
  const runtime = (status: Runtime['status'], more: Partial<Runtime> = {}): Runtime => ({
    version: '3',
    taskId: 'task',
    revision: 1,
    planVersion: 1,
    status,
    budgetEur: 1,
    usage: { estimatedCostEur: 0.2 },
    ...more,
  })
  // The ids are the positions '0', '1' and '2', and the middle option is the recommended one. "Two
  // at once" cuts this list with `slice(0, 2)` and `slice(1)`; both halves keep option '1', so
  // each of the two questions still has a recommendation.
  const options = [say.all, say.past, say.trial].map(([label, description], index) => ({
    id: String(index),
    label,
    description,
    recommended: index === 1,
  }))
  // A single-choice question unless told otherwise. Samples that show several questions together
  // must override an id to keep them apart: `questionId` for two questions of the same task,
  // `taskId` for questions of different tasks.
  const question = (more: Partial<Question> = {}): Question => ({
    taskId: 'task',
    questionId: 'who',
    version: 1,
    kind: 'single',
    question: say.who,
    options,
    ...more,
  })
  // Four steps that share one title and differ only in position, 1 to 4.
  const plan = { summary: say.letter, steps: [1, 2, 3, 4].map((position) => ({ position, title: say.step })) }
  // Left without a `kind` on purpose of reuse: each state that spreads it adds 'plan' or 'action'.
  // `planVersion` equals the one in `runtime`, so the two must be changed together if the sample
  // is to stay consistent; "A plan too old" changes only `expired`.
  const review = { id: 'review', planVersion: 1, scopeHash: '', expired: false }

  // Plays the part of a request for control, answer and review alike, whatever arguments the card
  // passes.
  function answered() {
    setIsSending(true)
    // There is no reply to wait for, so a timer ends the busy state after 2.5 seconds and the
    // cards can be tried again.
    setTimeout(() => setIsSending(false), 2500)
  }
  // `status` only fills the default runtime. When `more` carries its own `runtime`, that one wins
  // and `status` has no effect, which is why such callers name the status twice, as in
  // `task('running', { runtime: runtime('running', { activity }) })`.
  function task(
    status: Runtime['status'],
    more: Partial<Snapshot> = {},
    props: Partial<BrainTaskCardProps> = {},
  ) {
    // `props` comes after the defaults, so a state can replace any of them. "Working, being
    // stopped" passes `busy: true` this way and stays busy whatever `isSending` says.
    return (
      <BrainTaskCard
        snapshot={{ agents: [], finalAnswer: '', runtime: runtime(status), ...more }}
        roomId="room"
        busy={isSending}
        attachments={attachments}
        onOpenAttachment={nothing}
        onDismiss={nothing}
        onControl={answered}
        onAnswer={answered}
        onReview={answered}
        onDetails={() => showAlert(say.letter, say.why)}
        onRestoreInputs={nothing}
        onAmend={nothing}
        onBudget={nothing}
        onRetryImage={nothing}
        onRetryText={nothing}
        {...props}
      />
    )
  }
  // The same card is shown in two forms, chosen by these props; states for the history use
  // `inHistory` in place of `inChat`.
  const inChat = { compact: true }
  const inHistory = { history: true }
  // Used by the short working state and the one in the history. "Working, long" spreads it and
  // replaces just `step`, so the tool and the agent stay the same while the title grows.
  const activity: Runtime['activity'] = {
    phase: 'tool',
    tool: { key: 'analytics.read', operation: 'read', connectionType: 'google-analytics' },
    agents: [{ id: 'analytics-agent', name: '' }],
    step: { position: 1, title: say.step },
  }

  // Fixed samples come first, then those of `proposalStates`, which get the language itself rather
  // than `say`. Their names serve as React keys as well as captions, so they have to differ from
  // one another.
  return (
    <div className={css.page} role="region" aria-label="Cards">
      <div className={css.wall}>
        <ChatWallpaper dark={theme === 'dark'} />
      </div>
      <div className={css.board}>
        <State name="Automation">
          <AutomationStatusCard item={{ plaintext: say.status }} onPress={nothing} />
        </State>
        <State name="Thinking">
          <AiThinkingRow item={{ plaintext: '' }} />
        </State>
        <State name="Working">{task('running', { runtime: runtime('running', { activity }) }, inChat)}</State>
        <State name="Working, being stopped">{task('queued', {}, { ...inChat, busy: true })}</State>
        <State name="Working, long">
          {task(
            'running',
            {
              runtime: runtime('running', {
                activity: { ...activity, step: { position: 2, title: say.long } },
              }),
            },
            inChat,
          )}
        </State>
        <State name="One answer">{task('waiting_input', { inputRequest: question() }, inChat)}</State>
        <State name="Several answers">
          {task('waiting_input', { inputRequest: question({ kind: 'multiple' }) }, inChat)}
        </State>
        <State name="In one's own words">
          {task('waiting_input', { inputRequest: question({ options: [], question: say.long }) }, inChat)}
        </State>
        <State name="With photos">
          {task(
            'waiting_input',
            {
              inputRequest: question({
                question: say.photo,
                allowText: false,
                options: [
                  { id: 'a', label: 'A', attachmentIds: ['one', 'two'] },
                  { id: 'b', label: 'B', attachmentIds: ['film'] },
                ],
              }),
            },
            inChat,
          )}
        </State>
        <State name="Two at once">
          {task(
            'waiting_input',
            {
              inputRequests: [
                question({ options: options.slice(0, 2) }),
                question({ questionId: 'when', question: say.photo, options: options.slice(1) }),
              ],
            },
            inChat,
          )}
        </State>
        <State name="A plan">
          {task(
            'waiting_approval',
            { plan, review: { ...review, kind: 'plan' }, finalAnswer: say.why },
            inChat,
          )}
        </State>
        <State name="An action">
          {task(
            'waiting_approval',
            {
              approval: { id: '', summary: say.send, toolKey: 'mail.send' },
              review: { ...review, kind: 'action' },
              finalAnswer: say.final,
            },
            inChat,
          )}
        </State>
        <State name="A plan too old">
          {task('waiting_approval', { plan, review: { ...review, kind: 'plan', expired: true } }, inChat)}
        </State>
        <State name="By itself">
          <ApprovalMessageCard
            approval={{
              id: '',
              roomId: '',
              agentId: '',
              taskId: '',
              title: say.long,
              description: say.why,
              details: [
                { label: 'Шаги', value: '4' },
                { label: 'Инструмент', value: 'mail.send' },
              ],
              riskLevel: 'medium',
              status: 'pending',
              requestedAt: '',
            }}
            busy={false}
            onResolve={nothing}
            onDetails={nothing}
          />
        </State>
        <State name="Paused">{task('paused', {}, inChat)}</State>
        <State name="Paused, budget used up">
          {task(
            'paused',
            { finalAnswer: say.spent, runtime: runtime('paused', { usage: { estimatedCostEur: 1 } }) },
            inChat,
          )}
        </State>
        <State name="Paused, files lost">
          {task('paused', { inputRestoration: { images: [{ id: '', mimeType: '' }] } }, inChat)}
        </State>
        <State name="Uncertain">{task('uncertain', {}, inChat)}</State>
        <State name="Answer on its way">
          {task('completed', {}, { ...inChat, textDeliveryPending: true })}
        </State>
        <State name="Answer and picture stuck">
          {task(
            'completed',
            {},
            { ...inChat, textDeliveryPending: true, textDeliveryFailed: true, imageDelivery: 'unavailable' },
          )}
        </State>
        <State name="Picture on its way">
          {task('completed', {}, { ...inChat, imageDelivery: 'retrying' })}
        </State>
        <State name="History: working">
          {task(
            'waiting_external',
            { plan: { ...plan, summary: say.goal }, runtime: runtime('waiting_external', { activity }) },
            inHistory,
          )}
        </State>
        <State name="History: asking">
          {task('waiting_input', { plan, inputRequest: question() }, inHistory)}
        </State>
        <State name="History: to be confirmed">
          {task(
            'waiting_approval',
            { plan, review: { ...review, kind: 'plan' }, finalAnswer: say.why },
            inHistory,
          )}
        </State>
        <State name="History: done">
          {task(
            'completed',
            { plan, finalAnswer: say.done, priorWork: { succeeded: 3, failed: 1 } },
            { ...inHistory, imageDelivery: 'delivered' },
          )}
        </State>
        <State name="History: in part">
          {task(
            'partial',
            { plan: { ...plan, summary: say.long } },
            { ...inHistory, imageDelivery: 'unavailable' },
          )}
        </State>
        <State name="History: failed">{task('failed', { finalAnswer: say.final }, inHistory)}</State>
        <State name="History: stopped">{task('cancelled', {}, inHistory)}</State>
        {proposalStates(language).map(([name, card]) => (
          <State key={name} name={name}>
            {card}
          </State>
        ))}
        <State name="Questions of three tasks">
          <QuestionCards
            activeTaskId="task"
            requests={[question(), question({ taskId: 'b' }), question({ taskId: 'c' })]}
            renderQuestion={(request) => (
              <InputChoiceMessageCard
                request={request}
                busy={isSending}
                onSelect={nothing}
                onAnswer={answered}
                onCloseTask={nothing}
              />
            )}
          />
        </State>
      </div>
    </div>
  )
}
