/*
 * Plays short sequences of SQL steps, each as a named caller or as `server`, and compares what the
 * last step answers. Small builders produce the statements and steps; the tables join them into
 * cases by subject: autonomy, projects, plans, schedules, settings and the rights of agents to use
 * tools. Order within a case matters, because the earlier steps prepare the state that the last
 * one reads or is refused by. Cases don't build on one another: each counts on the room being as
 * it was at the start, with autonomy 'approval' and a plan and a memory at version 1.
 */
import { expect, test } from 'vitest'
import { type Case, openStage, type Step } from '../stage.ts'
import { ai, group, id, people } from '../world.ts'

/**
 * One stage serves all tables of the module. The expected values need a fresh start for each
 * `play`: several memory cases send version 1 again and expect it to be the current one.
 */
const { play } = openStage()
/**
 * A refusal is an answer too: `play` resolves with the text of the error, so a case states it just
 * like a value. A single value comes bare, without its row or column name. The promise is returned
 * so that vitest waits for it.
 */
const run = (_what: string, steps: Step[], answer: unknown) => expect(play(...steps)).resolves.toEqual(answer)

/**
 * Anna hands Vera one right and states the other as false: `give('agents')` ends in `true, false`.
 * Cases with the wrong one of the two show that the rights don't stand in for each other.
 */
const give = (right: 'agents' | 'project'): Step => [
  'anna',
  `select set_group_member_ai_permissions('${group}', '${people.vera}', ${right === 'agents'}, ${right === 'project'})`,
]
/**
 * What a member of the room hears who lacks the right.
 */
const noRight = 'У вас нет права менять это в комнате.'
/**
 * An outsider is told that there is no such chat, not that a right is missing, so the answer
 * doesn't give away that the room exists.
 */
const stranger = 'Чат не найден'

// How freely agents act
const autonomy = (level: string) => `select set_ai_room_autonomy('${group}', '${level}')`
/**
 * The four tables are joined without a condition, so this gives one row only while each of them
 * holds exactly one; a second installed agent would double it. The array follows the order link,
 * Brain, installed agent, granted service. The last has words of its own: 'autonomous' there is
 * 'auto'.
 */
const levels = `select array[l.autonomy_level, b.autonomy_level, i.autonomy_level, g.permission_mode] as levels
  from ai_project_rooms l, ai_room_brains b, ai_room_agent_installations i, ai_room_connection_grants g`
// The room starts at 'approval'. That is why Vera, with the right to the project alone, may save
// 'approval' but not 'autonomous': the first changes nothing. In the last case Anna's update of
// the link runs without an error, yet all four levels, that of the link included, still read
// 'approval'.
test.each<Case>([
  ['a manager sets it', [['boris', autonomy('advice')]], { roomId: group, autonomy: 'advice' }],
  [
    'it counts everywhere',
    [
      ['anna', autonomy('autonomous')],
      ['anna', levels],
    ],
    ['autonomous', 'autonomous', 'autonomous', 'auto'],
  ],
  ['a member with another right', [give('project'), ['vera', autonomy('autonomous')]], noRight],
  [
    'who saves the room as it is needs no more',
    [give('project'), ['vera', autonomy('approval')]],
    { roomId: group, autonomy: 'approval' },
  ],
  ['a stranger', [['dina', autonomy('advice')]], stranger],
  ['another word', [['anna', autonomy('free')]], 'Такой самостоятельности у агентов нет.'],
  [
    'a link to a project says nothing else',
    [
      ['anna', `update ai_project_rooms set autonomy_level = 'autonomous'`],
      ['anna', levels],
    ],
    ['approval', 'approval', 'approval', 'approval'],
  ],
])('autonomy: %s', run)

// Moving to another project
const otherProject = `insert into ai_projects (id, owner_id, name) values ('${id(69)}', '${people.anna}', 'Сайт')`
/**
 * The room is already linked to `ai.project`, and this neither deletes that link nor has a
 * conflict clause; the database itself has to let the new link replace the old one. Project
 * `id(69)` must exist first, so `otherProject` goes before it.
 */
const move = `insert into ai_project_rooms (project_id, conversation_id, task, category, autonomy_level)
  values ('${id(69)}', '${group}', '', 'other', 'approval')`
/**
 * Projects and granted services in one list: `[id(69)]` proves at once that the old link is gone,
 * the new one is there and no service came along. `array(select …)` gives an empty array for no
 * rows, not null, so a room without either answers `[]`.
 */
const linked = `select array(select project_id from ai_project_rooms) || array(select connection_id from ai_room_connection_grants) as all`
// In the last case the mail service itself is moved to the other project while the room stays
// where it is. Anna owns both projects, so what refuses her is the mismatch between service and
// room and not a missing right.
test.each<Case>([
  [
    'a room that moves leaves its services behind',
    [
      ['server', otherProject],
      ['anna', move],
      ['anna', linked],
    ],
    [id(69)],
  ],
  [
    'so does one that leaves its project',
    [
      ['boris', 'delete from ai_project_rooms'],
      ['anna', linked],
    ],
    [],
  ],
  [
    'a service of another project is not for it',
    [
      ['server', otherProject],
      ['server', `update ai_project_connections set project_id = '${id(69)}' where id = '${ai.mail}'`],
      [
        'anna',
        `insert into ai_room_connection_grants values ('${group}', '${ai.mail}', 'auto', '${people.anna}')`,
      ],
    ],
    'Этот сервис не подключён к проекту комнаты.',
  ],
])('projects: %s', run)

// The plan
const step = (key: string, changes: object = {}) => ({
  key,
  position: 0,
  title: key,
  objective: '',
  agentId: ai.agent,
  dependsOn: [],
  connectionTypes: [],
  toolKeys: [],
  ...changes,
})
/**
 * Every plan asks for 'autonomous', so the level that the Brain has afterwards depends on who
 * saved it: Boris gets it, while Vera's plan is saved and the level stays 'approval'. Steps are
 * typed loosely so that broken ones can be sent as well.
 */
const plan = (steps: object[], changes: object = {}) =>
  `select save_ai_room_brain_plan('${group}', 'Цель', 'autonomous', '${JSON.stringify({
    title: 'Новый план',
    goal: '',
    description: '',
    trigger: { type: 'manual' },
    policy: { maxRevisions: 1 },
    steps,
    ...changes,
  })}', 'room_description')`
/**
 * The smallest plan with a dependency. `dependsOn` names a step by its key, and the empty
 * `agentId` of the second step is stored as null.
 */
const twoSteps = plan([
  step('find', { toolKeys: ['web.read'] }),
  step('brain_verify', { position: 1, agentId: '', dependsOn: ['find'] }),
])
// In the first case the room had a plan of version 1, so the new one is 2, both in the workflow
// and in the Brain. The trigger was sent as `{ type: 'manual' }` and comes back with `enabled:
// false`. The joins follow the one dependency from 'brain_verify', whose agent is null, to 'find'
// with its tool. Of the two tool errors, 'moon.land' is unknown, while 'database.read' exists but
// its step declares no kind of service. The broken plans have no steps, one key twice, a string
// instead of a list of tools, and a null key.
test.each<Case>([
  [
    'a new one takes the place of the old',
    [
      give('agents'),
      ['vera', twoSteps],
      [
        'boris',
        `select jsonb_build_array(w.version, b.workflow_version, b.objective, w.trigger_definition, later.agent_template_id,
          earlier.step_key, earlier.tool_keys) from ai_room_workflows w join ai_room_brains b using (conversation_id)
          join ai_room_workflow_step_dependencies d on d.workflow_id = w.id
          join ai_room_workflow_steps later on later.id = d.step_id
          join ai_room_workflow_steps earlier on earlier.id = d.depends_on_step_id where w.status = 'active'`,
      ],
    ],
    [2, 2, 'Цель', { type: 'manual', enabled: false }, null, 'find', ['web.read']],
  ],
  [
    'a member who saves it frees no agents',
    [give('agents'), ['vera', twoSteps], ['boris', 'select autonomy_level from ai_room_brains']],
    'approval',
  ],
  [
    'a manager does',
    [
      ['boris', twoSteps],
      ['boris', 'select autonomy_level from ai_room_brains'],
    ],
    'autonomous',
  ],
  ['a member without the right', [give('project'), ['vera', twoSteps]], noRight],
  ['a stranger', [['dina', twoSteps]], stranger],
  [
    'a tool that nobody has',
    [['anna', plan([step('find', { toolKeys: ['moon.land'] })])]],
    'Workflow contains an unavailable tool',
  ],
  [
    'a tool without its service',
    [['anna', plan([step('find', { toolKeys: ['database.read'] })])]],
    'Workflow agent cannot use a declared tool',
  ],
  ...[
    plan([]),
    plan([step('find'), step('find')]),
    plan([step('find', { toolKeys: 'web.read' })]),
    plan([step('x', { key: null })]),
  ].map((broken): Case => ['a broken one', [['anna', broken]], 'План комнаты не удалось прочитать.']),
])('plan: %s', run)

// The schedule
const configure = (trigger: object, enabled = true) =>
  `select configure_ai_room_workflow_trigger('${group}', ${enabled}, '${JSON.stringify(trigger)}')`
/**
 * Two strikes a day by the clock in Berlin: 07:00 and 16:30 UTC in summer, an hour later in
 * winter.
 */
const daily = { type: 'schedule', timezone: 'Europe/Berlin', times: ['09:00', '18:30'] }
/**
 * For schedules that are malformed. One that is well formed but has no run left, such as an end in
 * 2020, gets a different message.
 */
const wrongSchedule = 'Расписание задано с ошибкой: проверьте время, даты и часовой пояс.'
// Weekly slots take precedence over `times`: with a slot on day 1, the next run is a Monday at
// nine by the clock in Berlin, not the next 18:30. Empty `startsOn` and `event` are accepted and
// kept as sent. A new plan keeps the times and the zone but becomes manual, and no workflow of the
// room, old or new, has a next run. Among the refused, 'XYZ3' is a zone that PostgreSQL itself
// would take, '9:00' lacks its zero, days end at 7, unknown keys and double slots are errors, and
// 2027 has no 29 February.
test.each<Case>([
  [
    'who may change the project switches it on, in their own name',
    [
      give('project'),
      ['vera', configure({ ...daily, weeklySlots: [{ day: 1, time: '09:00' }], startsOn: '', event: '' })],
      [
        'server',
        `select jsonb_build_array(trigger_definition, policy, run_as, extract(isodow from next_run_at),
          next_run_at at time zone 'Europe/Berlin' = date_trunc('day', next_run_at) + interval '9 hours')
          from ai_room_workflows`,
      ],
    ],
    [
      { ...daily, enabled: true, weeklySlots: [{ day: 1, time: '09:00' }], startsOn: '', event: '' },
      { automationAuthorization: { enabled: true, workflowVersion: 1, toolKeys: [] } },
      people.vera,
      1,
      true,
    ],
  ],
  ['a member without the right', [give('agents'), ['vera', configure(daily)]], noRight],
  ['a stranger', [['dina', configure(daily)]], stranger],
  [
    'switched off, it strikes no more',
    [
      ['anna', configure(daily)],
      ['anna', configure(daily, false)],
      ['server', 'select next_run_at from ai_room_workflows'],
    ],
    null,
  ],
  [
    'the times go along to a new plan, switched off',
    [
      ['anna', configure(daily)],
      ['anna', twoSteps],
      [
        'server',
        `select jsonb_build_array(trigger_definition, (select count(*) from ai_room_workflows where next_run_at is not null))
          from ai_room_workflows where status = 'active'`,
      ],
    ],
    [{ ...daily, type: 'manual', enabled: false }, 0],
  ],
  [
    'daily times in a form of their own',
    [
      ['anna', `select configure_ai_room_automation('${group}', true, 'UTC', '{12:00}')`],
      ['anna', 'select trigger_definition from ai_room_workflows'],
    ],
    { type: 'schedule', enabled: true, timezone: 'UTC', times: ['12:00'] },
  ],
  [
    'an event that nobody tells of',
    [['anna', configure({ type: 'event', event: 'order' })]],
    'Запуск по событию пока не работает: выберите расписание.',
  ],
  [
    'an end in the past',
    [['anna', configure({ ...daily, endsOn: '2020-01-01' })]],
    'По этому расписанию не будет ни одного запуска.',
  ],
  [
    'a room without a plan',
    [
      ['server', 'delete from ai_room_workflows'],
      ['anna', configure(daily)],
    ],
    'У комнаты ещё нет плана, который можно запускать.',
  ],
  ...[
    { timezone: 'Mars/Olympus' },
    { timezone: 'XYZ3' },
    { times: ['9:00'] },
    { times: '09:00' },
    { weeklySlots: [{ day: 8, time: '09:00' }] },
    { weeklySlots: [{ day: 1, time: '09:00', more: 1 }] },
    {
      weeklySlots: [
        { day: 1, time: '09:00' },
        { day: 1, time: '09:00' },
      ],
    },
    { startsOn: '2027-02-29' },
    { startsOn: '2027-02-02', endsOn: '2027-02-01' },
  ].map((wrong): Case => [
    `refused: ${JSON.stringify(wrong)}`,
    [['anna', configure({ ...daily, ...wrong })]],
    wrongSchedule,
  ]),
])('schedule: %s', run)

// When it strikes next: a day on which the clocks change, the last day of all
const next = (trigger: object, after: string) =>
  `select private.next_slot('${JSON.stringify(trigger)}', '${after}')::text`
// The next slot lies strictly after the given moment: at 16:30Z, which is 18:30 in Berlin, the
// answer is tomorrow's 07:00Z. On 31 October 2027 Berlin is back at UTC+1, so nine o'clock is
// 08:00Z. 1 June 2027 is a Tuesday, day 2, and 07:00Z is the slot itself, hence a whole week
// later. `endsOn` includes its own day, but at 17:00Z both strikes of that day are over, which
// leaves null. The answers are compared as text, so the session has to show times in UTC.
test.each<Case>([
  ['today', [['server', next(daily, '2027-06-01 12:00Z')]], '2027-06-01 16:30:00+00'],
  ['tomorrow', [['server', next(daily, '2027-06-01 16:30Z')]], '2027-06-02 07:00:00+00'],
  ['after the clocks went back', [['server', next(daily, '2027-10-30 20:00Z')]], '2027-10-31 08:00:00+00'],
  [
    'a week from now',
    [['server', next({ ...daily, weeklySlots: [{ day: 2, time: '09:00' }] }, '2027-06-01 07:00Z')]],
    '2027-06-08 07:00:00+00',
  ],
  [
    'not before it begins',
    [['server', next({ ...daily, startsOn: '2027-07-01' }, '2027-06-01 07:00Z')]],
    '2027-07-01 07:00:00+00',
  ],
  ['never again', [['server', next({ ...daily, endsOn: '2027-06-01' }, '2027-06-01 17:00Z')]], null],
])('next run: %s', run)

// Models, memory, own agents
const remember = (status: string, version = 1, command = 1, memory = ai.memory) =>
  `select change_ai_room_memory_status('${group}', '${memory}', ${version}, '${status}', '${id(command)}') - 'updatedAt'`
/**
 * What `remember` answers, less `updatedAt`, which differs from run to run. `version` here is the
 * one after the change, while `remember` sends the one before it: `remember('disabled')` sends 1
 * and gets `receipt('disabled', 2, 1)`.
 */
const receipt = (status: string, version: number, command: number) => ({
  memoryId: ai.memory,
  conversationId: group,
  commandId: id(command),
  status,
  version,
})
// A memory command carries the version it expects and a number of its own. The number is looked at
// first: command 1 sent again as 'forgotten' is a command conflict, although its version 1 is
// outdated by then too. Sent again unchanged, it is not applied a second time, so the memory stays
// 'active' as command 2 left it. Forgetting empties the memory and can't be undone. In the case of
// the own agent two installations exist before the deletion, and the 1 that remains is the one the
// room had.
test.each<Case>([
  [
    'films are made by a model that is there',
    [
      give('agents'),
      ['vera', `select set_ai_room_video_model('${group}', 'wan3')`],
      ['vera', 'select video_model_id from ai_rooms'],
    ],
    'wan3',
  ],
  ['by another', [['anna', `select set_ai_room_video_model('${group}', 'x')`]], 'Такой модели видео нет.'],
  ['by whom it may not', [['vera', `select set_ai_room_video_model('${group}', 'wan3')`]], noRight],
  [
    'the Brain’s models come back as they were sent',
    [
      [
        'anna',
        `select save_ai_room_brain_model_strategy('${group}', '{"mode": "routing", "routes": [{"taskType": "b", "modelId": "2"}, {"taskType": "a", "modelId": "1"}]}')`,
      ],
    ],
    {
      mode: 'routing',
      routes: [
        { taskType: 'b', modelId: '2' },
        { taskType: 'a', modelId: '1' },
      ],
    },
  ],
  [
    'a choice that is none',
    [['anna', `select save_ai_room_brain_model_strategy('${group}', '{"mode": "x"}')`]],
    'Такого выбора модели нет.',
  ],
  [
    'whoever may not choose',
    [['vera', `select save_ai_room_brain_model_strategy('${group}', '{"mode": "auto"}')`]],
    noRight,
  ],

  ['a memory is switched off', [['vera', remember('disabled')]], receipt('disabled', 2, 1)],
  [
    'a repeat changes nothing and hears the same',
    [
      ['vera', remember('disabled')],
      ['vera', remember('active', 2, 2)],
      ['vera', remember('disabled')],
      ['vera', 'select status from ai_agent_memory_scopes'],
    ],
    'active',
  ],
  [
    'what is forgotten is gone',
    [
      ['vera', remember('forgotten')],
      ['vera', 'select safe_memory from ai_agent_memory_scopes'],
    ],
    {},
  ],
  [
    'and stays so',
    [
      ['vera', remember('forgotten')],
      ['vera', remember('active', 2, 2)],
    ],
    'brain_memory_forgotten',
  ],
  ['one that has changed meanwhile', [['vera', remember('disabled', 3)]], 'brain_memory_version_conflict'],
  [
    'a number that was used for something else',
    [
      ['vera', remember('disabled')],
      ['vera', remember('forgotten')],
    ],
    'brain_memory_command_conflict',
  ],
  ['somebody else’s', [['anna', remember('forgotten')]], 'brain_memory_forbidden'],

  [
    'an own agent goes with all that came of it',
    [
      [
        'server',
        `insert into ai_agent_templates (id, owner_type, owner_id, name, description, category, role, instructions,
          model_strategy, template_kind, status) values ('own', 'community', '${people.anna}', 'Свой', '', '', '', '', '{}', 'community', 'published');
        insert into ai_room_agent_installations (conversation_id, template_id, autonomy_level) values ('${group}', 'own', 'advice')`,
      ],
      ['anna', `select delete_my_ai_agent('own')`],
      ['anna', 'select count(*)::int from ai_room_agent_installations'],
    ],
    1,
  ],
  ['one that is gone', [['anna', `select delete_my_ai_agent('own')`]], 'AI agent not found'],
  [
    'one of the platform',
    [['anna', `select delete_my_ai_agent('${ai.agent}')`]],
    'Удалить можно только своего агента.',
  ],
])('settings: %s', run)

// What an agent may do: the strictest word counts
const setting = (sql: string): Step => ['server', sql]
/**
 * Asks for the verdict: 'free', 'asked' or 'refused'. Without a connection a bare null is sent,
 * and `undefined` in its place lets a case name another agent.
 */
const right = (tool: string, connection?: string, agent = ai.agent): Step => [
  'server',
  `select private.tool_right('${group}', '${agent}', '${tool}', ${connection ? `'${connection}'` : 'null'})`,
]
/**
 * Lifts the room from 'approval', where a tool with an effect is asked about. A step is just data,
 * so the same one can stand in many cases.
 */
const free = setting(`select private.set_room_autonomy('${group}', 'autonomous')`)
/**
 * Replaces the whole map of every installed agent, so whatever a case leaves out is no longer
 * bounded there.
 */
const bounds = (map: object) =>
  setting(`update ai_room_agent_installations set permission_ceiling = '${JSON.stringify(map)}'`)
/**
 * 'server.command' counts as dangerous, and dangerous tools are asked about even in a free room.
 * Without this step that rule would hide the one a case is about, and 'free' could not come up.
 */
const harmless = setting(`update private.ai_tools set dangerous = false`)
// Start from `harmless, free`, where 'server.command' is 'free', and see what each further step
// takes away. An agent kept at 'approval' makes it 'asked'; a service given for reading or a bound
// of 'blocked' makes it 'refused'. `external_action: 'approval'` is the exception: it is taken for
// a default and changes nothing, until the template has an owner and a later `updated_at`, and
// then it counts. The same wish under the screen's name `campaignChanges` counts at once. A
// connection has to be granted and of the kind that the tool needs, so 'database.read' is refused
// with `ai.server`.
test.each<Case>([
  ['reading is free', [right('web.read')], 'free'],
  [
    'unless the room keeps out of the web',
    [setting('update ai_rooms set allow_web = false'), right('web.read')],
    'refused',
  ],
  ['an unknown tool', [right('moon.land')], 'refused'],
  ['an agent that is not there', [right('web.read', undefined, 'ruvo-core-002')], 'refused'],
  ['the Brain itself', [right('web.read', undefined, 'ruvo-brain')], 'free'],
  ['an effect is asked about', [harmless, right('server.command', ai.server)], 'asked'],
  ['not in a free room', [harmless, free, right('server.command', ai.server)], 'free'],
  ['but when it is dangerous, always', [free, right('server.command', ai.server)], 'asked'],
  [
    'advice is no deed',
    [setting(`select private.set_room_autonomy('${group}', 'advice')`), right('server.command', ai.server)],
    'refused',
  ],
  [
    'an agent kept shorter than its room',
    [
      harmless,
      free,
      setting(`update ai_room_agent_installations set autonomy_level = 'approval'`),
      right('server.command', ai.server),
    ],
    'asked',
  ],
  [
    'the usual bounds were chosen by nobody',
    [harmless, free, bounds({ external_action: 'approval' }), right('server.command', ai.server)],
    'free',
  ],
  [
    'unless its author has made them so since',
    [
      harmless,
      free,
      bounds({ external_action: 'approval' }),
      setting(`alter table ai_agent_templates disable trigger user;
        update ai_agent_templates set owner_id = '${people.dina}', updated_at = now() + interval '1 hour'
          where id = '${ai.agent}'`),
      right('server.command', ai.server),
    ],
    'asked',
  ],
  [
    'those that somebody chose count',
    [harmless, free, bounds({ external_action: 'blocked' }), right('server.command', ai.server)],
    'refused',
  ],
  [
    'by the names of the screen, too',
    [harmless, free, bounds({ campaignChanges: 'approval' }), right('server.command', ai.server)],
    'asked',
  ],
  ['reading alone', [bounds({ draft: 'read_only', read: 'read_only' }), right('image.generate')], 'refused'],
  ['reading alone is allowed', [bounds({ read: 'read_only' }), right('web.read')], 'free'],
  [
    'bounds that its owner set for all rooms',
    [
      setting(`insert into ai_user_agent_instances (id, profile_id, template_id, name, permission_ceiling)
        values ('${id(67)}', '${people.anna}', '${ai.agent}', 'Мой', '{"projectData": "blocked"}');
        update ai_room_agent_installations set instance_id = '${id(67)}'`),
      right('database.read', ai.server),
    ],
    'refused',
  ],
  ['a service that the room was not given', [right('database.read')], 'refused'],
  ['a service of another kind', [right('database.read', ai.server)], 'refused'],
  [
    'a service that was given for reading',
    [
      harmless,
      free,
      setting(`update ai_room_connection_grants set permission_mode = 'read_only'`),
      right('server.command', ai.server),
    ],
    'refused',
  ],
  [
    'a service that was taken away',
    [setting(`update ai_project_connections set status = 'revoked'`), right('server.command', ai.server)],
    'refused',
  ],
])('tools: %s', run)

// An agent of the project: works in its rooms, within the bounds it was given there
const project = 'ruvo-core-002'
/**
 * Puts the agent into the project, not into the room; that it may work in the room at all follows
 * from the link between the two. `by` matters beyond the record, since the verdict also depends on
 * what that person may do in the room now. The defaults add no limit, so a case sees the limits of
 * the room alone.
 */
const added = (by: keyof typeof people, level = 'autonomous', map: object = {}) =>
  setting(`insert into ai_agents (project_id, template_id, name, installed_by, autonomy_level, permission_ceiling)
    values ('${ai.project}', '${project}', 'Аналитик', '${people[by]}', '${level}', '${JSON.stringify(map)}')`)
/**
 * Installs the same agent in the room directly. Where both rows exist, this one decides alone and
 * the one from `added` is not consulted.
 */
const inRoom = (map: object) =>
  setting(`insert into ai_room_agent_installations (conversation_id, template_id, autonomy_level, permission_ceiling)
    values ('${group}', '${project}', 'autonomous', '${JSON.stringify(map)}')`)
/**
 * Has an effect, so it shows how freely the agent acts. It needs `harmless` before it in order to
 * get past 'asked'.
 */
const acts = right('server.command', ai.server, project)
/**
 * Reading needs no service and is free even in a room at 'approval', so 'refused' here means that
 * the agent isn't admitted or that reading is blocked, not that the level is too low.
 */
const reads = right('web.read', undefined, project)
// The lower of two levels holds: a free room with an agent at 'approval' gives 'asked', and so
// does a room at 'approval' with an autonomous agent. Admission is judged at the moment of asking:
// pausing the agent, unlinking the room or the departure of whoever added it ends it without the
// agent's row being deleted. Vera lacks the right to add agents to the room, so one that she added
// to the project doesn't work there. In the listing `order by` fixes the order of the array, and
// Dina gets an empty list here, not the error text that she hears elsewhere.
test.each<Case>([
  ['it works there', [added('anna'), reads], 'free'],
  ['as freely as the room', [harmless, free, added('anna'), acts], 'free'],
  ['no more freely than the room', [harmless, added('anna'), acts], 'asked'],
  ['no more freely than it was allowed', [harmless, free, added('anna', 'approval'), acts], 'asked'],
  ['only advice', [harmless, free, added('anna', 'advice'), acts], 'refused'],
  [
    'its bounds',
    [harmless, free, added('anna', 'autonomous', { external_action: 'blocked' }), acts],
    'refused',
  ],
  [
    'removed',
    [added('anna'), ['anna', `delete from ai_agents where template_id = '${project}'`], reads],
    'refused',
  ],
  ['paused', [added('anna'), setting(`update ai_agents set status = 'paused'`), reads], 'refused'],
  [
    'the room has left its project',
    [added('anna'), ['boris', 'delete from ai_project_rooms'], reads],
    'refused',
  ],
  [
    'whoever added it has left the room',
    [
      added('boris'),
      setting(`update conversation_members set left_at = now() where user_id = '${people.boris}'`),
      reads,
    ],
    'refused',
  ],
  ['whoever added it may add none to the room', [added('vera'), reads], 'refused'],
  ['the room’s own bounds count before', [inRoom({ read: 'blocked' }), added('anna'), reads], 'refused'],
  ['also when they are wider', [inRoom({}), added('anna', 'autonomous', { read: 'blocked' }), reads], 'free'],
  [
    'all members know where it comes from',
    [added('anna'), ['vera', `select json_agg(a order by template_id) from ai_room_agents('${group}') a`]],
    [
      { template_id: ai.agent, is_of_project: false },
      { template_id: project, is_of_project: true },
    ],
  ],
  ['a stranger hears nothing', [added('anna'), ['dina', `select * from ai_room_agents('${group}')`]], []],
])('agents of the project: %s', run)
