/*
 * Runs single SQL statements as different callers and compares the number of rows, or the error
 * code, that each caller gets. The table of cases is built from plain strings while the module
 * loads; `beforeAll` then opens one world and adds the rows that the cases count on. Each test
 * goes through its callers one after another by way of `outcomeFor`, which for two of the roles
 * first gives Vera a right and afterwards takes it back. All tests share that world, and the
 * expected counts hold only if a tried statement leaves nothing behind: Anna and Boris are each
 * expected to delete the same single row.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { ai, type Caller, group, id, openWorld, people, saying } from '../world.ts'

/**
 * A number counts rows; a string is the SQLSTATE of an error. The two are kept apart on purpose: 0
 * means that the statement ran and found nothing, which a page can't tell from an empty table.
 */
type Outcome = number | string
/** `forAgents`, `forProject`: Vera, once she was given that right. */
type Role = Caller | 'forAgents' | 'forProject'
/**
 * `outcomes` names just the callers worth asking. One left out is not tried at all, so its absence
 * says nothing about what it may do.
 */
type Case = [what: string, sql: string, outcomes: Partial<Record<Role, Outcome>>]

/**
 * PostgreSQL's code for insufficient privilege. It comes from a missing grant as well as from a
 * new row that a row level policy turns down. Rows that a policy merely hides from a select,
 * update or delete raise no error and count as 0.
 */
const refused = '42501'
/**
 * Ids to be put into the SQL. The same names as keys of `outcomes` are callers, so `agent(anna)`
 * tried by `boris` is Boris writing in Anna's name.
 */
const { anna, boris, vera, dina } = people
/**
 * For reads, updates and deletes: those with an account find no rows, `nobody` gets an error.
 * Boris and Vera are missing here, so a case has to state them itself if they matter.
 */
const nobodyElse = { gleb: 0, dina: 0, annaElsewhere: 0, nobody: refused }
/**
 * For inserts, where there is no row to hide and an outsider has to hear an error instead of a
 * quiet 0.
 */
const allRefused = { gleb: refused, dina: refused, annaElsewhere: refused, nobody: refused }

/**
 * Without `conflict` a row that exists already is an error; with it the row is overwritten.
 * PostgreSQL wants the right to update every column named after `set`, even if no row conflicts,
 * so one column closed to the caller refuses the whole upsert. Values are put between quotes as
 * they are and must contain no single quote.
 */
const insert = (table: string, values: Record<string, string | boolean | null>, conflict?: string) => {
  const keys = Object.keys(values)
  // `null` has to stay bare, or it would be the word 'null'. Booleans may be quoted: PostgreSQL
  // reads 'false' as the type of the column.
  const row = Object.values(values).map((value) => (value === null ? 'null' : `'${value}'`))
  // every column again, as pages' upserts come
  const update = conflict
    ? ` on conflict (${conflict}) do update set ${keys.map((key) => `${key} = excluded.${key}`).join(', ')}`
    : ''
  // `insert('t', { a: 'x', b: null }, 'a')` becomes `insert into t (a, b) values ('x', null) on
  // conflict (a) do update set a = excluded.a, b = excluded.b returning 1`. The last part gives
  // back one row for each row written, which is what the cases count.
  return `insert into ${table} (${keys.join(', ')}) values (${row.join(', ')})${update} returning 1`
}

/**
 * `changes` comes last and so wins over the defaults. A new `id` decides which row is hit:
 * 'own-agent' is inserted, while 'dina-free' meets Dina's row and turns the same statement into an
 * attempt to overwrite it.
 */
const agent = (owner: string, changes: object = {}) =>
  insert(
    'ai_agent_templates',
    {
      id: 'own-agent',
      owner_type: 'community',
      owner_id: owner,
      name: 'Помощник',
      description: '',
      category: 'other',
      role: '',
      instructions: '',
      model_strategy: '{"mode": "auto"}',
      template_kind: 'community',
      status: 'published',
      official: false,
      verified: false,
      featured: false,
      ...changes,
    },
    'id',
  )
/**
 * `by` is what the row claims, whoever runs it. `instance` points to somebody's own version of the
 * agent: with `id(67)`, which belongs to Boris, Anna is refused although she may install the
 * template itself.
 */
const install = (by: string, template: string, instance: string | null = null) =>
  insert(
    'ai_room_agent_installations',
    {
      conversation_id: group,
      template_id: template,
      instance_id: instance,
      installed_by: by,
      autonomy_level: 'approval',
      updated_at: '2030-01-01',
    },
    'conversation_id, template_id',
  )
/**
 * Anna already has `ai.agent` from `beforeAll`, so her case goes through the update half of the
 * upsert and still counts 1.
 */
const take = (owner: string, template: string) =>
  insert(
    'ai_user_agent_instances',
    { profile_id: owner, template_id: template, name: 'Помощник', updated_at: '2030-01-01' },
    'profile_id, template_id',
  )
/**
 * With `ai.project` this meets the link that the room has. With `id(69)`, Vera's own project, she
 * needs the right in the room as well: plain `vera` is refused, `forProject` gets 1.
 */
const link = (project: string) =>
  insert(
    'ai_project_rooms',
    {
      project_id: project,
      conversation_id: group,
      task: 'Продавать больше',
      category: 'sales',
      autonomy_level: 'autonomous',
      connection_grants_required: true,
      created_at: '2030-01-01',
    },
    'project_id, conversation_id',
  )
/**
 * The connection has to fit the room's project, not just the caller: `id(68)` hangs on Vera's
 * project `id(69)`, to which the room isn't linked, so even `forProject` is refused.
 */
const grant = (by: string, connection: string) =>
  insert(
    'ai_room_connection_grants',
    {
      conversation_id: group,
      connection_id: connection,
      permission_mode: 'auto',
      granted_by: by,
      updated_at: '2030-01-01',
    },
    'conversation_id, connection_id',
  )

// How many rows the caller finds or changes; `refused` where the page must hear an error instead.
const cases: Case[] = [
  ['reads which models there are', 'select * from llm_models', { dina: 40, nobody: refused }],
  [
    'reads published agents, and its own',
    `select * from ai_agent_templates where owner_id is not null`,
    { anna: 1, dina: 2, annaElsewhere: 0, nobody: refused },
  ],
  [
    'reads published listings, and its own',
    'select * from ai_agent_listings',
    { anna: 1, dina: 2, annaElsewhere: 0, nobody: refused },
  ],
  ['publishes an agent', agent(anna), { anna: 1, boris: refused, annaElsewhere: refused, nobody: refused }],
  ['gives its agent a mark of trust', agent(anna, { verified: true }), { anna: refused }],
  ['passes its agent off as the platform’s', agent(anna, { id: 'ruvo-core-900' }), { anna: refused }],
  ["rewrites somebody else's agent", agent(anna, { id: 'dina-free' }), { anna: refused }],
  ['rewrites an agent of the platform', agent(anna, { id: ai.agent }), { anna: refused }],
  [
    'offers an agent',
    insert(
      'ai_agent_listings',
      {
        agent_template_id: 'dina-free',
        creator_id: dina,
        title: 'Помощник',
        category: 'other',
        price_type: 'free',
        status: 'published',
      },
      'agent_template_id',
    ),
    { dina: 1, anna: refused },
  ],
  [
    "offers somebody else's agent as its own",
    insert('ai_agent_listings', {
      agent_template_id: ai.agent,
      creator_id: anna,
      title: 'Помощник',
      category: 'other',
      price_type: 'free',
      status: 'published',
    }),
    { anna: refused },
  ],
  ['rates its own agent', 'update ai_agent_listings set rating = 5', { dina: refused }],
  ['takes a free agent', take(anna, ai.agent), { anna: 1, boris: refused, nobody: refused }],
  ['takes one that costs something', take(anna, 'dina-paid'), { anna: refused }],
  ...['ai_user_agent_instances', 'ai_room_agent_installations', 'ai_agents'].map((table): Case => [
    `${table}: turns an agent that it has into a draft of somebody else's`,
    `update ${table} set template_id = 'dina-free'${table === 'ai_user_agent_instances' ? '' : `, installed_by = '${anna}'`} returning 1`,
    { anna: refused },
  ]),
  [
    'chooses its own models',
    insert(
      'ai_agent_model_preferences',
      { owner_id: anna, template_id: ai.agent, strategy: '{"mode": "auto"}', updated_at: '2030-01-01' },
      'owner_id, template_id',
    ),
    { anna: 1, boris: refused, nobody: refused },
  ],

  ['reads projects', 'select * from ai_projects', { anna: 1, boris: 0, vera: 1, ...nobodyElse }],
  ['reads its place in projects', 'select * from ai_project_members', { anna: 1, boris: 0, ...nobodyElse }],
  [
    'begins a project',
    `insert into ai_projects (name) values ('Сайт') returning id`,
    { dina: 1, annaElsewhere: refused, nobody: refused },
  ],
  [
    'begins one for somebody else',
    `insert into ai_projects (name, owner_id) values ('Сайт', '${anna}')`,
    { dina: refused },
  ],
  [
    'renames a project',
    `update ai_projects set name = 'Сайт', updated_at = now() returning id`,
    { anna: 1, boris: 0, ...nobodyElse },
  ],
  ['deletes a project', 'delete from ai_projects returning id', { anna: 1, boris: 0, ...nobodyElse }],
  [
    'reads what a project is connected to',
    'select id, display_name from ai_project_connections',
    { anna: 2, boris: 0, vera: 1, ...nobodyElse },
  ],
  ['reads the settings of a connection', 'select settings from ai_project_connections', { anna: refused }],
  [
    'makes a connection by hand',
    insert('ai_project_connections', {
      project_id: ai.project,
      connection_type: 'stripe',
      status: 'connected',
    }),
    { anna: refused },
  ],
  ['reads browser sessions', 'select * from ai_browser_sessions', { anna: 1, boris: 0, ...nobodyElse }],
  ['reads agents of a project', 'select * from ai_agents', { anna: 1, boris: 0, ...nobodyElse }],
  [
    'adds an agent to a project',
    insert(
      'ai_agents',
      {
        project_id: ai.project,
        template_id: 'ruvo-core-002',
        installed_by: anna,
        name: 'Помощник',
        autonomy_level: 'approval',
      },
      'project_id, template_id',
    ),
    { anna: 1, boris: refused, nobody: refused },
  ],
  ['removes an agent from a project', 'delete from ai_agents returning id', { anna: 1, boris: 0 }],

  [
    'reads which project a room belongs to',
    'select * from ai_project_rooms',
    { anna: 1, boris: 1, vera: 1, ...nobodyElse },
  ],
  [
    'links a room to its project again',
    link(ai.project),
    { anna: 1, boris: refused, vera: refused, forProject: refused, ...allRefused },
  ],
  ['links a room to its own project', link(id(69)), { forProject: 1, vera: refused, forAgents: refused }],
  [
    'takes a room out of its project',
    'delete from ai_project_rooms returning 1',
    { anna: 1, boris: 1, vera: 0, forAgents: 0, forProject: 1, ...nobodyElse },
  ],
  [
    'reads what a room may use',
    'select * from ai_room_connection_grants',
    { anna: 1, boris: 1, vera: 1, ...nobodyElse },
  ],
  ['lets a room use a service', grant(anna, ai.mail), { anna: 1, boris: refused, ...allRefused }],
  ["lets a room use somebody else's service", grant(boris, ai.mail), { boris: refused }],
  ['lets a room use a service of another project', grant(vera, id(68)), { forProject: refused }],
  [
    'takes a service from a room',
    'delete from ai_room_connection_grants returning 1',
    { anna: 1, boris: 1, vera: 0, forProject: 1, ...nobodyElse },
  ],
  [
    'reads the agents of a room',
    'select * from ai_room_agent_installations',
    { anna: 1, boris: 1, vera: 1, ...nobodyElse },
  ],
  ['adds an agent to a room', install(anna, 'ruvo-core-002'), { anna: 1, boris: refused, ...allRefused }],
  [
    'adds one as a member',
    install(vera, 'ruvo-core-002'),
    { vera: refused, forAgents: 1, forProject: refused },
  ],
  ['adds one that costs something', install(anna, 'dina-paid'), { anna: refused }],
  ["adds one with somebody else's changes", install(anna, ai.agent, id(67)), { anna: refused }],
  [
    'removes an agent from a room',
    'delete from ai_room_agent_installations returning 1',
    { anna: 1, boris: 1, vera: 0, forAgents: 1, forProject: 0, ...nobodyElse },
  ],
  [
    'reads how the Brain works',
    `select 1 from ai_room_brains natural join (select conversation_id from ai_room_workflow_runs) run
      natural join (select conversation_id from ai_room_brain_events) event
      join (select id, conversation_id from ai_room_workflows) w using (conversation_id)
      join ai_room_workflow_steps on workflow_id = w.id`,
    { anna: 1, vera: 1, ...nobodyElse },
  ],
  ['reads in whose name a schedule works', 'select run_as from ai_room_workflows', { anna: refused }],
  ['frees the agents by hand', `update ai_room_brains set autonomy_level = 'autonomous'`, { anna: refused }],
  [
    'reads what the Brain remembers of it',
    'select safe_memory from ai_agent_memory_scopes',
    { vera: 1, anna: 0, boris: 0, ...nobodyElse },
  ],
  ['hears of its tasks', 'select * from ai_brain_task_events', { vera: 1, anna: 0, boris: 0, ...nobodyElse }],
  ['reads what was asked of the Brain', 'select * from private.ai_tasks', { vera: refused, nobody: refused }],
  [
    'posts one result and claims another',
    saying(id(72), group, 'vera')
      .replace('aad)', 'aad, source_ai_brain_task_id, source_ai_brain_operation_id)')
      .replace(/'a'\)$/, "'a', 'mine', 'theirs')"),
    { vera: '23514' },
  ],
  ['reads sealed secrets', 'select * from private.ai_secrets', { anna: refused, nobody: refused }],
  ['begins due runs', 'select private.start_due_runs()', { anna: refused, nobody: refused }],
]

let world: Awaited<ReturnType<typeof openWorld>>
beforeAll(async () => {
  world = await openWorld()
  // `agent` ends without a semicolon, so it is added here. The draft and the published agent give
  // the counts 1 for Anna, who sees 'dina-paid', and 2 for Dina, who sees her draft too. Project
  // `id(69)` is the one that Vera reads, and its connection `id(68)` the one she finds there.
  // Instance `id(67)` is the one that Anna must not use, `id(70)` the one that she tries to turn
  // into somebody else's draft.
  await world.query(`
    ${agent(dina, { id: 'dina-free', status: 'draft' })}; ${agent(dina, { id: 'dina-paid' })};
    insert into ai_agent_listings (agent_template_id, creator_id, title, category, price_type, price_amount, currency, status)
      values ('dina-paid', '${dina}', 'Помощник', 'other', 'subscription', 5, 'EUR', 'published'),
        ('dina-free', '${dina}', 'Помощник', 'other', 'free', null, null, 'draft');
    insert into ai_projects (id, owner_id, name) values ('${id(69)}', '${vera}', 'Сайт');
    insert into ai_project_connections (id, project_id, connection_type, status)
      values ('${id(68)}', '${id(69)}', 'gmail', 'connected');
    insert into ai_user_agent_instances (id, profile_id, template_id, name) values
      ('${id(67)}', '${boris}', '${ai.agent}', 'Помощник'), ('${id(70)}', '${anna}', '${ai.agent}', 'Помощник')`)
})
afterAll(() => world.close())

/**
 * `tryAs` knows callers, not the two extra roles, so these are played by Vera with one right
 * switched on around the statement.
 */
async function outcomeFor(role: Role, sql: string) {
  if (role !== 'forAgents' && role !== 'forProject') return world.tryAs(role, sql)
  const right = role === 'forAgents' ? 'can_manage_ai_agents' : 'can_manage_ai_project'
  // Runs through `world.query`, not as Vera, and touches every membership she has.
  const give = (allowed: boolean) =>
    world.query(`update conversation_members set ${right} = ${allowed} where user_id = '${vera}'`)
  await give(true)
  // A refusal has to come back as a value here, not as an exception, or the right would stay with
  // Vera.
  const outcome = await world.tryAs('vera', sql)
  // Taken back before the next role is tried: 'adds one as a member' expects `forAgents` to get 1
  // and `forProject` to be refused right after it.
  await give(false)
  return outcome
}

test.each(cases)('%s', async (_what, sql, outcomes) => {
  const found: Partial<Record<Role, Outcome>> = {}
  // One at a time, since `vera`, `forAgents` and `forProject` share the same membership row; side
  // by side, one could run with the right of another.
  for (const role of Object.keys(outcomes) as Role[]) found[role] = await outcomeFor(role, sql)
  // Compared as a whole, so a failure shows the outcome of every caller of the case and not just
  // the first wrong one.
  expect(found).toEqual(outcomes)
})
