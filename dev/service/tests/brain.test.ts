import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { type ModelReply, startScriptedModel } from '../../../supabase/functions/_brain/testing/model.ts'
import type { AiRunRequest, AiRunResult } from '../../../supabase/functions/_brain/rules/wire.ts'
import { tools } from '../../../supabase/functions/_brain/tools/index.ts'
import { type Service, startService } from '../index.ts'
import { done, type Person, refusal, register } from './person.ts'

const WRITER = 'ruvo-core-021'

let service: Service
let anna: Person
let boris: Person
let stranger: Person
let room: string
let model: Awaited<ReturnType<typeof startScriptedModel>>

beforeAll(async () => {
  model = await startScriptedModel(() => 'Готово')
  Object.assign(process.env, {
    TALVEK_AI_URL: model.url,
    TALVEK_AI_MODELS: 'small, large',
    TALVEK_AI_PRICES: '10/100',
    TALVEK_LOCAL_ADDRESSES: '1',
  })
  service = await startService()
  ;[anna, boris, stranger] = await Promise.all(
    ['anna', 'boris', 'stranger'].map((name) => register(service, name)),
  )
  room = await done(
    anna.client.rpc('create_group', {
      member_ids: [boris.id],
      encrypted_title: 'x',
      encrypted_title_nonce: 'x',
      encrypted_title_aad: 'x',
    }),
  )
  await service.query('insert into public.ai_rooms (conversation_id) values ($1)', [room])
  await done(
    anna.client.from('ai_room_agent_installations').insert({
      conversation_id: room,
      template_id: WRITER,
      installed_by: anna.id,
      autonomy_level: 'approval',
    }),
  )
  await vi.waitUntil(() => model.asked.length === 2, 10_000) // whether each model is there
})
afterAll(async () => {
  await service.close()
  await model.close()
})
beforeEach(() => {
  model.asked.length = 0
  model.say(() => 'Готово')
})

const call = (who: Person, body: Partial<AiRunRequest>) =>
  who.client.functions.invoke<AiRunResult>('ai-agent-run', {
    body: { conversationId: room, prompt: '', locale: 'ru', ...body },
  })
const ask = (who: Person, body: Partial<AiRunRequest>) => done(call(who, body))
const begin = (prompt: string, more: Partial<AiRunRequest> = {}) =>
  ask(anna, { prompt, requestKey: crypto.randomUUID(), ...more })
/** What the owner says to a task, as it stood when they last saw it. */
const tell = ({ runtime }: AiRunResult, body: Partial<AiRunRequest>, who = anna) =>
  call(who, {
    runtimeTaskId: runtime!.taskId,
    commandId: crypto.randomUUID(),
    expectedRevision: runtime!.revision,
    ...body,
  })
const order = (task: AiRunResult, taskCommand: AiRunRequest['taskCommand'], who = anna) =>
  tell(task, { runtimeDecision: 'command', taskCommand }, who)

test('a request gets its answer, once, however often it is sent', async () => {
  model.say(({ said }) => (said.includes('Сколько') ? 'Пять.' : 'Что?'))
  const requestKey = crypto.randomUUID()
  const first = await begin('Сколько будет два и три?', { requestKey })
  expect(first).toMatchObject({
    finalAnswer: 'Пять.',
    agents: [{ agent: { id: 'ruvo-brain' } }],
    model: { kind: 'llm', id: 'small' },
    textDelivery: 'pending',
    runtime: { version: '3', status: 'completed', usage: { estimatedCostEur: 0.02 } },
  })
  expect((await begin('Сколько будет два и три?', { requestKey })).runtime).toEqual(first.runtime)
  expect(model.asked).toHaveLength(1)
  // nobody else hears of it, and nobody is told to sign in again
  const poll = { runtimeDecision: 'poll', runtimeTaskId: first.runtime!.taskId } as const
  expect(await refusal(call(boris, poll))).toMatchObject({ status: 400 })
  expect(await refusal(call(stranger, { prompt: 'x', requestKey }))).toMatchObject({ status: 400 })
  const kept = await service.query('select card, log from private.ai_tasks where request_key = $1', [
    requestKey,
  ])
  expect(kept).toEqual([{ card: expect.not.stringContaining('Пять'), log: null }])
})

test('a request can be stopped before its first reply, by the key that it was sent with', async () => {
  model.say(() => ({ text: 'Поздно.', after: 2_000 }))
  const requestKey = crypto.randomUUID()
  const first = begin('Подумай', { requestKey })
  await vi.waitUntil(() => model.asked.length === 1, 10_000)
  const stop = { requestKey, runtimeDecision: 'command', taskCommand: { kind: 'cancel' } } as const
  const stopped = await ask(anna, { ...stop, commandId: crypto.randomUUID() })
  expect(stopped.runtime!.status).toBe('cancelled')
  expect(await first).toMatchObject({ finalAnswer: '', runtime: stopped.runtime })
})

test('questions are asked together, answered one by one, and the agent goes on with the answers', async () => {
  const questions = [
    { question: 'Для кого?', options: [{ label: 'Друзья' }, { label: 'Коллеги' }] },
    { question: 'Когда?', options: [] },
  ]
  model.say(({ messages }) =>
    messages.at(-1)!.role === 'tool'
      ? 'Приглашение готово.'
      : { calls: [{ tool: 'ask', input: { questions } }] },
  )
  const asking = await begin('Напиши приглашение')
  expect(asking.runtime!.status).toBe('waiting_input')
  const [who, when] = asking.inputRequests!
  const answer = (request: typeof who, optionIds: string[], text = '', version = 1) =>
    tell(asking, {
      runtimeDecision: 'answer_question',
      questionAnswer: { questionId: request.questionId!, version, optionIds, text },
    })
  expect(await refusal(answer(who, ['1'], '', 2))).toMatchObject({
    status: 409,
    code: 'brain_stale_question',
  })
  expect(await refusal(answer(who, ['1', '2']))).toMatchObject({ status: 400 })
  expect(await refusal(answer(who, []))).toMatchObject({ status: 400 })
  expect((await done(answer(who, ['2']))).inputRequests).toMatchObject([{ question: 'Когда?' }])
  expect(await done(answer(when, [], 'В пятницу'))).toMatchObject({
    finalAnswer: 'Приглашение готово.',
    runtime: { status: 'completed' },
  })
  expect(model.asked.at(-1)!.said).toContain('Коллеги')
  expect(model.asked.at(-1)!.said).toContain('В пятницу')
})

test('a plan is worked through by its agents, and the Brain answers from their results', async () => {
  const own = { profile_id: anna.id, template_id: WRITER, name: 'Поэт', instructions: 'Пиши стихами.' }
  const [instance] = await done(anna.client.from('ai_user_agent_instances').insert(own).select())
  const installations = anna.client.from('ai_room_agent_installations')
  await done(installations.update({ instance_id: instance.id }).eq('conversation_id', room).select())
  const steps = [
    { title: 'Текст', objective: 'Написать текст', agentId: WRITER, tools: [] },
    { title: 'Проверка', objective: 'Проверить', agentId: 'ruvo-brain', tools: [] },
  ]
  model.say(({ said, tools }) => {
    if (said.includes('Your step: Текст')) return 'Черновик'
    if (said.includes('Your step: Проверка')) return 'Ошибок нет'
    return tools.includes('plan') && !said.includes('Ошибок нет')
      ? { calls: [{ tool: 'plan', input: { summary: 'Письмо', steps } }] }
      : 'Вот письмо: Черновик'
  })
  const finished = await begin('Напиши и проверь письмо')
  expect(finished).toMatchObject({
    finalAnswer: 'Вот письмо: Черновик',
    plan: {
      summary: 'Письмо',
      steps: [
        { position: 1, title: 'Текст' },
        { position: 2, title: 'Проверка' },
      ],
    },
    runtime: { status: 'completed' },
  })
  const asked = model.asked.filter(({ said }) => said.includes('Your step'))
  expect(asked).toMatchObject([{ said: expect.stringContaining('Пиши стихами.') }, {}])
})

test('an agent of the room’s project answers whoever addresses it', async () => {
  const EDITOR = 'ruvo-core-026'
  const projects = anna.client.from('ai_projects')
  const { id } = await done(projects.insert({ name: 'Книга' }).select('id').single<{ id: string }>())
  const link = { project_id: id, conversation_id: room, task: '', category: 'other' }
  await done(anna.client.from('ai_project_rooms').insert({ ...link, autonomy_level: 'approval' }))
  const agent = { project_id: id, template_id: EDITOR, installed_by: anna.id, name: 'Редактор' }
  await done(anna.client.from('ai_agents').insert({ ...agent, autonomy_level: 'approval' }))
  const answeredBy = async () =>
    (await begin('@editor, проверь', { requestedAgentId: EDITOR })).agents[0].agent.id
  expect(await answeredBy()).toBe(EDITOR)
  await done(anna.client.from('ai_projects').delete().eq('id', id))
  expect(await answeredBy()).toBe('ruvo-brain')
})

test('an agent that is removed does nothing more, and nobody does it in its place', async () => {
  const EDITOR = 'ruvo-core-026'
  await service.query(
    `insert into ai_room_agent_installations (conversation_id, template_id, autonomy_level)
    values ($1, $2, 'approval')`,
    [room, EDITOR],
  )
  const steps = [{ title: 'Правка', objective: 'Исправить', agentId: EDITOR, tools: [] }]
  const questions = [{ question: 'Какую главу?', options: [] }]
  model.say(({ said, messages }) => {
    const isAnswered = messages.at(-1)!.role === 'tool'
    if (said.includes('Your step'))
      return isAnswered ? 'Исправлено' : { calls: [{ tool: 'ask', input: { questions } }] }
    return isAnswered ? 'Готово' : { calls: [{ tool: 'plan', input: { summary: 'Правка', steps } }] }
  })
  const asking = await begin('Исправь главу с https://example.org/book')
  const [{ questionId }] = asking.inputRequests!
  await service.query('delete from ai_room_agent_installations where template_id = $1', [EDITOR])
  const questionAnswer = { questionId: questionId!, version: 1, optionIds: [], text: 'Первую' }
  await done(tell(asking, { runtimeDecision: 'answer_question', questionAnswer }))
  const [before, after] = model.asked.filter(({ said }) => said.includes('Your step'))
  expect(before.tools).toContain('web_read')
  expect(after.tools).not.toContain('web_read')
})

test.each([
  ['fails', { status: 503 }],
  [
    'is cut off in the middle of its answer',
    { status: 200, body: '{"choices": [{"message": {"content": "Тепе' },
  ],
])('an endpoint that %s is asked again later', async (_, reply) => {
  model.say((_, nth) => (nth === 1 ? reply : 'Теперь да'))
  const waiting = await begin('Привет')
  expect(waiting).toMatchObject({ background: true, runtime: { status: 'waiting_retry' } })
  await service.query('update private.ai_tasks set due_at = now() where id = $1', [waiting.runtime!.taskId])
  await ask(anna, { runtimeDecision: 'poll', runtimeTaskId: waiting.runtime!.taskId })
  await expect
    .poll(() => ask(anna, { runtimeDecision: 'poll', runtimeTaskId: waiting.runtime!.taskId }))
    .toMatchObject({ finalAnswer: 'Теперь да', runtime: { status: 'completed' } })
})

test.each([
  ['written anew', 1, 'Коротко', 'completed'],
  [
    'taken for a part when it never ends',
    9,
    expect.stringMatching(/^Длинно и….*только его начало/s),
    'partial',
  ],
])('an answer for which a model had no room is %s', async (_, times, finalAnswer, status) => {
  const message = { role: 'assistant', content: 'Длинно и' }
  const body = JSON.stringify({ choices: [{ index: 0, finish_reason: 'length', message }] })
  model.say((_, nth) => (nth <= times ? { status: 200, body } : 'Коротко'))
  expect(await begin('Расскажи')).toMatchObject({ finalAnswer, runtime: { status } })
})

test.each<[string, ModelReply, string, number]>([
  ['refuses', { status: 401 }, 'Сервис модели ИИ отклонил', 1],
  ['says nothing', '', 'Модель ИИ не отвечает', 3],
  [
    'uses tools that there are not',
    { calls: [{ tool: 'rm', input: {} }] },
    'Модель ИИ отвечает непонятно',
    6,
  ],
  ['asks in a form of its own', { calls: [{ tool: 'ask', input: {} }] }, 'Модель ИИ отвечает непонятно', 6],
])('a model that %s ends the task soon, with a sentence', async (_, reply, sentence, times) => {
  model.say(() => reply)
  expect(await begin('Привет')).toMatchObject({
    finalAnswer: expect.stringContaining(sentence),
    runtime: { status: 'failed' },
  })
  expect(model.asked).toHaveLength(times)
})

test('an answer without an end is asked for anew, and never grows too long for a message', async () => {
  model.say(() => 'слово '.repeat(100_000))
  const { finalAnswer, runtime } = await begin('Расскажи')
  expect(runtime!.status).toBe('partial')
  expect(finalAnswer.length).toBeLessThan(33_000)
  expect(model.asked.at(-1)!.said.length).toBeLessThan(100_000)
})

test('a task that has used up its budget waits until it gets more, and says so only as long', async () => {
  const question = { calls: [{ tool: 'ask', input: { questions: [{ question: 'Что?', options: [] }] } }] }
  model.say(() => question)
  const asking = await begin('Напиши')
  await done(order(asking, { kind: 'budget', budgetEur: 0.03 }))
  const { questionId } = asking.inputRequest!
  const questionAnswer = { questionId: questionId!, version: 1, optionIds: [], text: 'Стих' }
  const spent = await done(tell(asking, { runtimeDecision: 'answer_question', questionAnswer }))
  expect(spent).toMatchObject({
    finalAnswer: expect.stringContaining('Бюджет задачи исчерпан'),
    runtime: { status: 'paused' },
  })
  expect(await refusal(order(spent, { kind: 'resume' }))).toMatchObject({ status: 409 })
  const richer = await done(order(spent, { kind: 'budget', budgetEur: 1 }))
  expect(richer).toMatchObject({ finalAnswer: '', runtime: { status: 'paused', budgetEur: 1 } })
  expect(await done(order(richer, { kind: 'resume' }))).toMatchObject({
    runtime: { status: 'waiting_input' },
  })
})

test.each<[string, AiRunRequest['taskCommand'], string, string | undefined]>([
  ['pause', { kind: 'pause' }, 'paused', undefined],
  ['cancel', { kind: 'cancel' }, 'cancelled', undefined],
  ['a budget', { kind: 'budget', budgetEur: 7 }, 'waiting_input', undefined],
  ['a budget below the cost', { kind: 'budget', budgetEur: 0 }, 'waiting_input', 'Бюджет не может'],
  ['resume what runs', { kind: 'resume' }, 'waiting_input', 'С этой задачей'],
  ['another goal', { kind: 'amend', planVersion: 1, prompt: 'Лучше стих' }, 'completed', undefined],
  [
    'another goal for an old plan',
    { kind: 'amend', planVersion: 2, prompt: 'Стих' },
    'waiting_input',
    'План изменился',
  ],
])('%s, said to a task that waits for an answer', async (_, wish, status, refused) => {
  model.say(({ said }) =>
    said.includes('стих')
      ? 'Стих'
      : { calls: [{ tool: 'ask', input: { questions: [{ question: 'Что?', options: [] }] } }] },
  )
  const task = await begin('Напиши')
  expect(await refusal(order(task, wish, boris))).toMatchObject({ status: 400 })
  const answer = await order(task, wish)
  if (refused)
    expect(await refusal(Promise.resolve(answer))).toMatchObject({ error: expect.stringContaining(refused) })
  const now = await ask(anna, { runtimeDecision: 'inspect', runtimeTaskId: task.runtime!.taskId })
  expect(now.runtime!.status).toBe(status)
})

test('a plan is agreed to once: at a second computer the same press says that it has been', async () => {
  const steps = [{ title: 'Стих', objective: 'Стих', agentId: WRITER, tools: [] }]
  model.say(({ messages, said }) => {
    if (said.includes('Your step')) return { text: 'Стих', after: 1_000 }
    if (messages.at(-1)!.role === 'tool') return 'Вот он'
    return said.includes('стихами')
      ? { calls: [{ tool: 'plan', input: { summary: 'Стих', steps } }] }
      : { calls: [{ tool: 'ask', input: { questions: [{ question: 'Что?', options: [] }] } }] }
  })
  const asking = await begin('Поздравь')
  const planned = await done(order(asking, { kind: 'amend', planVersion: 1, prompt: 'Поздравь стихами' }))
  const { id: runtimeApprovalId, planVersion, scopeHash } = planned.review!
  const agree = () =>
    tell(planned, { runtimeDecision: 'confirm_plan', runtimeApprovalId, planVersion, scopeHash })
  const agreed = agree()
  await vi.waitUntil(() => model.asked.at(-1)!.said.includes('Your step'), 10_000)
  expect(await refusal(agree())).toMatchObject({ status: 409, error: 'На это уже ответили.' })
  expect(await done(agreed)).toMatchObject({ runtime: { status: 'completed' } })
  expect(await refusal(agree())).toMatchObject({ status: 409, error: 'Эта задача уже завершена.' })
})

test('pictures and documents reach the model, and a paused task gets back what it has lost', async () => {
  const image = { id: 'photo', mimeType: 'image/png', data: btoa('a picture of a cat') }
  const text = btoa('the contract')
  const document = { id: 'paper', name: 'договор.txt', mimeType: 'text/plain', data: text, byteLength: 12 }
  const question = { calls: [{ tool: 'ask', input: { questions: [{ question: 'Что?', options: [] }] } }] }
  model.say(() => question)
  const task = await begin('Что здесь?', { images: [image], documents: [document] })
  expect(model.asked[0].said).toContain(image.data)
  expect(model.asked[0].said).toContain('the contract')

  await done(order(task, { kind: 'pause' }))
  const id = task.runtime!.taskId
  await service.query('alter table private.ai_tasks disable trigger ai_task_changes')
  await service.query(`update private.ai_tasks set updated_at = now() - interval '2 days' where id = $1`, [
    id,
  ])
  await service.query('alter table private.ai_tasks enable trigger ai_task_changes')
  await service.query('update private.chores set last_cleaning = now()')
  const paused = await ask(anna, { runtimeDecision: 'inspect', runtimeTaskId: id })
  expect(paused.inputRestoration).toEqual({
    images: [{ id: 'photo', mimeType: 'image/png' }],
    documents: [{ id: 'paper', name: 'договор.txt', mimeType: 'text/plain', byteLength: 12 }],
  })
  const restore = (data: string) =>
    order(paused, {
      kind: 'restore_inputs',
      planVersion: 1,
      images: [{ ...image, data }],
      documents: [document],
    })
  expect(await refusal(restore(btoa('a dog')))).toMatchObject({ status: 400 })
  expect((await done(restore(image.data))).inputRestoration).toBeUndefined()
})

test('a request whose files were still on their way when the service died is made whole by its repeat', async () => {
  const data = btoa('the contract')
  const document = { id: 'paper', name: 'a.txt', mimeType: 'text/plain', data, byteLength: 12 }
  const wish = { requestKey: crypto.randomUUID(), documents: [document] }
  model.say(() => ({ calls: [{ tool: 'ask', input: { questions: [{ question: 'Что?', options: [] }] } }] }))
  const { runtime } = await begin('Что здесь?', wish)
  await service.query('delete from private.ai_files where task_id = $1', [runtime!.taskId])
  await service.query(
    `update private.ai_tasks set status = 'queued', card = null, log = null, due_at = now() + interval '4 minutes' where id = $1`,
    [runtime!.taskId],
  )
  model.say(() => 'Договор')
  expect(await begin('Что здесь?', wish)).toMatchObject({ finalAnswer: 'Договор' })
  expect(model.asked.at(-1)!.said).toContain('the contract')
})

test('plans may name exactly the tools that there are', async () => {
  const known = await service.query<{ key: string }>('select key from private.ai_tools')
  expect(known.map(({ key }) => key).toSorted()).toEqual(Object.keys(tools).toSorted())
})

test('the lasting plan of a room changes once, after a person has agreed, and no schedule goes on with it', async () => {
  const step = { objective: '', dependsOn: [], requiredCapabilities: [], connectionTypes: [] }
  const rules = { risk: 'low', approval: 'inherit', waitingFor: 'none' }
  const flow = (tool: string, goal = 'Писать') => ({
    title: 'Блог',
    goal,
    description: '',
    trigger: { type: 'schedule', schedule: 'daily' },
    steps: [
      {
        key: 'write',
        title: 'Написать',
        agentId: WRITER,
        toolKeys: [tool],
        ...step,
        ...rules,
        objective: 'Пост',
      },
      { key: 'brain_verify', title: 'Проверить', agentId: '', toolKeys: [], ...step, ...rules },
    ],
  })
  const plans = () =>
    service.query(
      `select version, compiled_from, trigger_definition -> 'enabled' as enabled from ai_room_workflows
      where conversation_id = $1 and status = 'active'`,
      [room],
    )
  const wishes = [
    flow('mail.send'),
    flow('web.read', 'Читать https://example.com/?password=123'),
    flow('web.read'),
    flow('web.read', 'Другое'),
  ]
  model.say((_, nth) =>
    nth <= wishes.length ? { calls: [{ tool: 'save_workflow', input: wishes[nth - 1] }] } : 'Готово',
  )
  const asking = await begin('Пусть блог пишется каждый день')
  expect(model.asked[1].said).toContain('There is no tool')
  expect(model.asked[2].said).toContain('No person has written https://example.com')
  expect(asking).toMatchObject({
    finalAnswer: 'Писать\n1. Написать: Пост\n2. Проверить',
    approval: { summary: 'Блог', toolKey: 'workflow.save' },
    runtime: { status: 'waiting_approval' },
  })
  expect(await plans()).toEqual([])
  const { id: runtimeApprovalId, planVersion, scopeHash } = asking.review!
  const agreed = { runtimeDecision: 'approve_action', runtimeApprovalId, planVersion, scopeHash } as const
  const again = await done(tell(asking, agreed))
  expect(model.asked[3].said).toContain('Saved')
  // that word was for one plan, not for the next
  expect(again).toMatchObject({ runtime: { status: 'waiting_approval' } })
  await done(order(again, { kind: 'cancel' }))
  expect(await plans()).toEqual([{ version: 1, compiled_from: 'brain', enabled: false }])
  // whoever may not change the agents isn't offered it
  await ask(boris, { prompt: 'Измени план', requestKey: crypto.randomUUID() })
  expect(model.asked.at(-1)).toMatchObject({ tools: expect.not.arrayContaining(['save_workflow']) })
})

test('what the chat forgets, its agents forget, and whoever still waits for them hears that it is over', async () => {
  model.say(({ messages }) =>
    messages.at(-1)!.role === 'tool'
      ? { text: 'Готово', after: 1000 }
      : { calls: [{ tool: 'remember', input: { kind: 'fact', text: 'Кот Барсик' } }] },
  )
  const thinking = begin('Запомни кота')
  await vi.waitUntil(() => model.asked.length === 2, 10_000)
  const kept = () =>
    service.query(
      `select (select count(*)::int from private.ai_tasks where conversation_id = $1) as tasks,
        (select count(*)::int from ai_agent_memory_scopes where conversation_id = $1) as memories`,
      [room],
    )
  expect(await kept()).toMatchObject([{ memories: 1 }])
  await done(anna.client.rpc('clear_conversation_history', { target_conversation_id: room }))
  const over = { background: false, finalAnswer: '', runtime: { status: 'cancelled' } }
  const answer = await thinking
  expect(answer).toMatchObject(over)
  expect(await ask(anna, { runtimeDecision: 'poll', runtimeTaskId: answer.runtime!.taskId })).toMatchObject(
    over,
  )
  expect(await kept()).toEqual([{ tasks: 0, memories: 0 }])
})

test('where messages go by themselves, a task that waits ends with them, and says why', async () => {
  model.say(() => ({ calls: [{ tool: 'ask', input: { questions: [{ question: 'Кому?', options: [] }] } }] }))
  const { runtime } = await begin('Напиши письмо')
  await done(
    anna.client.rpc('set_conversation_retention', { target_conversation_id: room, requested_minutes: 5 }),
  )
  await service.query(
    `update conversations set retention_changed_at = now() - interval '6 minutes' where id = '${room}'`,
  )
  await service.query(`update private.ai_tasks set created_at = now() - interval '6 minutes'`)
  await service.query(`update private.chores set last_cleaning = '-infinity'`)
  await service.query('select private.housekeeping()')
  const poll = { runtimeDecision: 'poll', runtimeTaskId: runtime!.taskId, locale: 'en' } as const
  expect(await ask(anna, poll)).toMatchObject({
    finalAnswer: expect.stringMatching(/disappear by themselves/),
    textDelivery: 'pending',
    runtime: { status: 'failed' },
  })
  await service.query(`update conversations set retention_minutes = null where id = '${room}'`)
})

test('a room is planned as a whole that fits together, or not at all', async () => {
  const step = { objective: '', dependsOn: [], requiredCapabilities: [], connectionTypes: [], toolKeys: [] }
  const rules = { risk: 'low', approval: 'inherit', waitingFor: 'none' }
  const steps = [
    { key: 'write', title: 'Текст', agentId: WRITER, ...step, ...rules },
    { key: 'brain_verify', title: 'Проверка', agentId: '', ...step, ...rules },
  ]
  const input = (agentIds: string[]) => ({
    category: 'content',
    agentIds,
    connectionTypes: [],
    workflow: { title: 'Блог', goal: '', description: '', trigger: { type: 'manual' }, steps },
  })
  const plan = () =>
    anna.client.functions.invoke('ai-room-plan', {
      body: { task: 'Вести блог', categoryHint: 'other', setupVersion: 3 },
    })
  model.say((_, nth) => ({
    calls: [{ tool: 'propose_room', input: input([nth === 1 ? 'nobody' : WRITER]) }],
  }))
  expect(await done(plan())).toMatchObject({
    agentIds: [WRITER],
    source: 'semantic',
    workflow: { title: 'Блог' },
  })
  expect(model.asked).toHaveLength(2)
  model.say(() => ({ calls: [{ tool: 'propose_room', input: input(['nobody']) }] }))
  expect(await refusal(plan())).toMatchObject({ status: 503 })
})

test('the catalogue offers a model only as long as it answers', async () => {
  const verify = () =>
    done(
      anna.client.functions.invoke('ai-model-verify', { body: { conversationId: room, modelId: 'large' } }),
    )
  const offered = { modelId: 'large', available: true, status: 'verified' }
  expect(await verify()).toEqual(offered)
  model.say(() => ({ status: 503 }))
  expect(await verify()).toEqual(offered) // busy, and there again in a moment
  model.say(() => ({ status: 401 }))
  expect(await verify()).toEqual({ modelId: 'large', available: false, status: 'unavailable' })
})

test('a task that has lost its model ends with a sentence in its person’s language', async () => {
  const questions = [{ question: 'Who is it for?', options: [] }]
  model.say(() => ({ calls: [{ tool: 'ask', input: { questions } }] }))
  const asking = await begin('Write an invitation', { locale: 'en' })
  const [{ questionId, version }] = asking.inputRequests!
  vi.stubEnv('TALVEK_AI_MODELS', '')
  const questionAnswer = { questionId: questionId!, version, optionIds: [], text: 'Friends' }
  expect(await done(tell(asking, { runtimeDecision: 'answer_question', questionAnswer }))).toMatchObject({
    finalAnswer: 'No AI model is connected to the server yet.',
    runtime: { status: 'failed' },
  })
  vi.unstubAllEnvs()
})
