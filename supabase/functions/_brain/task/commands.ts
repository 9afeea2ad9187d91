// What people say to a task that is there: answers, decisions, and how it is to go on.
import { Refusal } from '../../_platform/function.ts'
import type { AiRunRequest, BrainTaskCommand, BrainTaskStatus } from '../rules/wire.ts'
import { isOver } from '../rules/statuses.ts'
import type { Next } from './steps.ts'
import { newLog, type Task } from './task.ts'

/** Nothing: the task stays where it is, and its work goes on undisturbed. */
type Effect = Next | undefined

const QUEUED: Next = { status: 'queued', dueMs: 0 }
const still = (status: BrainTaskStatus): Next => ({ status, dueMs: null })

export const conflict = (message: string, code?: string) => new Refusal(409, message, code)
const changed = () => conflict('План изменился. Посмотрите его ещё раз.')
// often at another computer, whose word this one hasn't heard of
const over = (code?: string) => conflict('Эта задача уже завершена.', code)
const decided = (code?: string) => conflict('На это уже ответили.', code)
const STALE = 'brain_stale_question'
const impossible = () => conflict('С этой задачей так больше нельзя.')
const wrong = () => new Refusal(400, 'Запрос неполный.')

export function answerQuestion(task: Task, { questionAnswer: said }: AiRunRequest): Effect {
  const { card, log } = task
  const question = card.questions.find(({ questionId }) => questionId === said?.questionId)
  if (isOver(task.status)) throw over(STALE)
  if (said && log.answers[said.questionId] !== undefined) throw decided(STALE)
  if (task.status !== 'waiting_input' || !said || !question || question.version !== said.version)
    throw conflict('Вопрос изменился. Посмотрите его ещё раз.', STALE)
  const { optionIds, text } = said
  if (!Array.isArray(optionIds) || typeof text !== 'string' || text.length > 8000) throw wrong()
  const chosen = optionIds.map((id) => question.options.find((option) => option.id === id))
  if (chosen.includes(undefined) || (chosen.length > 1 && question.kind !== 'multiple')) throw wrong()
  if (text ? question.allowText === false : !chosen.length) throw wrong()
  const answer = text || chosen.map((option) => option!.label).join(', ')
  log.answers[question.questionId!] = answer
  if (text) log.typed = [...(log.typed ?? []), text]
  card.questions = card.questions.filter((one) => one !== question)
  return card.questions.length ? still('waiting_input') : QUEUED
}

export function decide(task: Task, asked: AiRunRequest): Effect {
  const { card, log } = task
  const { review } = card
  const agrees = asked.runtimeDecision !== 'reject'
  if (isOver(task.status)) throw over()
  if (!review && asked.planVersion === task.plan_version) throw decided()
  if (
    task.status !== 'waiting_approval' ||
    !review ||
    review.id !== asked.runtimeApprovalId ||
    review.planVersion !== asked.planVersion ||
    review.scopeHash !== asked.scopeHash ||
    (agrees &&
      (review.expiresAt < Date.now() ||
        (asked.runtimeDecision === 'confirm_plan') !== (review.kind === 'plan')))
  )
    throw changed()
  card.review = undefined
  if (review.kind === 'plan') {
    if (!agrees) return still('cancelled')
    log.amended = false
    return QUEUED
  }
  const [call] = (log.step ?? log.brain).calls
  if (call) log.words[call.id] = agrees ? 'allowed' : 'refused'
  return QUEUED
}

export function command(task: Task, { taskCommand: wish }: AiRunRequest): Effect {
  if (!wish) throw wrong()
  // a stop must not fail because the last step ended in the same second
  if (isOver(task.status)) {
    if (wish.kind === 'cancel' || wish.kind === 'pause') return undefined
    throw impossible()
  }
  switch (wish.kind) {
    case 'cancel':
      return still('cancelled')
    case 'pause':
      if (task.status === 'uncertain') throw impossible()
      return still('paused')
    case 'resume':
      return resume(task)
    case 'amend':
      return amend(task, wish)
    case 'budget':
      return setBudget(task, wish.budgetEur)
    case 'restore_inputs':
      if (task.status !== 'paused') throw impossible()
      if (wish.planVersion !== task.plan_version) throw changed()
      return still('paused')
    default:
      throw wrong()
  }
}

function resume(task: Task): Effect {
  const { card, log } = task
  if (task.status !== 'paused') throw impossible()
  if (task.cost_eur >= task.budget_eur) throw conflict('Бюджет задачи исчерпан. Сначала увеличьте его.')
  if (card.questions.length) return still('waiting_input')
  if (card.review && card.review.expiresAt > Date.now()) return still('waiting_approval')
  if (card.review?.kind === 'plan') {
    // asked about anew, with a new time to think
    card.plan = undefined
    log.planned = undefined
  }
  card.review = undefined
  return QUEUED
}

function amend(task: Task, wish: Extract<BrainTaskCommand, { kind: 'amend' }>): Effect {
  if (wish.planVersion !== task.plan_version) throw changed()
  const prompt = typeof wish.prompt === 'string' ? wish.prompt.trim() : ''
  if (!prompt || wish.prompt.length > 32_000) throw wrong()
  task.plan_version += 1
  task.log = { ...newLog({ ...task.log.asked, prompt }), amended: true }
  Object.assign(task.card, { text: '', plan: undefined, questions: [], review: undefined, proposals: {} })
  return QUEUED
}

function setBudget(task: Task, budget: number): Effect {
  if (task.status === 'uncertain') throw impossible()
  if (!Number.isFinite(budget) || budget < task.cost_eur || budget > 100_000) {
    throw new Refusal(400, 'Бюджет не может быть меньше того, что уже потрачено.')
  }
  task.budget_eur = budget
  return undefined
}
