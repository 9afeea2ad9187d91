// A small world in which every right can be tried: who is in which chat, and what lies there.

import { openDatabase, type Database, type Row } from '../index.ts'

export const id = (number: number) => `00000000-0000-4000-8000-${String(number).padStart(12, '0')}`

/** Anna owns the group, Boris manages it, Vera takes part, Gleb was removed from it; Dina knows nobody. */
export const people = { anna: id(1), boris: id(2), vera: id(3), gleb: id(4), dina: id(5) }
export type Person = keyof typeof people

/** `annaElsewhere`: Anna's other computer, which she signed out from afar. `nobody`: no session. */
export type Caller = Person | 'annaElsewhere' | 'nobody'

export const direct = id(10) // Anna and Boris
export const group = id(11)
export const deviceOf = (person: Person) => people[person].replace('-8000-', '-9000-')
export const sessionOf = (caller: Caller) =>
  caller === 'annaElsewhere' ? id(99) : people[caller as Person].replace('-8000-', '-a000-')
export const elsewhere = id(98) // the row of the computer that was signed out
export const publicKey = (letter: string) => `${letter.repeat(43)}=`

export const said = {
  anna: id(20),
  boris: id(21),
  group: id(22),
  beforeVera: id(23),
  expired: id(24),
  gleb: id(25), // in the group, before he was removed
}
export const call = id(50) // Anna rings the group: Boris and Vera

/** The group is an AI room, too, linked to Anna's project. */
export const ai = {
  project: id(60),
  server: id(61), // connected and granted to the room
  mail: id(62), // connected
  agent: 'ruvo-core-001',
  workflow: id(63),
  memory: id(64), // Vera's
  task: id(65), // Vera's, with an open question
}

export async function openWorld(given?: Database) {
  const database = given ?? (await openDatabase({}))
  const { query, transaction, close } = database

  /** Runs under the caller's rights and stays. */
  function as<T extends Row>(caller: Caller, sql: string, params: unknown[] = []): Promise<T[]> {
    return transaction(async (query) => {
      await query(asCaller(caller))
      return query<T>(sql, params)
    })
  }

  /** How many rows it touches or finds, or the code it is refused with. Leaves nothing behind. */
  async function tryAs(caller: Caller, sql: string) {
    const undo = new Error()
    let count = 0
    try {
      await transaction(async (query) => {
        await query(asCaller(caller))
        count = (await query(sql, [])).length
        throw undo
      })
    } catch (error) {
      if (error !== undo) return (error as { code: string }).code
    }
    return count
  }

  async function populate() {
    // people go singly: the agents that everybody begins with stay
    await query(`truncate conversations, messages cascade; delete from auth.users;
      truncate private.gone_messages, private.forgotten, private.ended_sessions, private.media_objects`)
    for (const [handle, user] of Object.entries(people)) {
      await query('insert into auth.users (id, raw_user_meta_data, is_anonymous) values ($1, $2, true)', [
        user,
        { handle, display_name: handle },
      ])
      const person = handle as Person
      await query('insert into auth.sessions (id, user_id) values ($1, $2)', [sessionOf(person), user])
      await as(person, 'insert into devices (id, user_id, name, public_key) values ($1, $2, $3, $4)', [
        deviceOf(person),
        user,
        'Компьютер',
        publicKey(handle[0]),
      ])
    }
    await query(`
      insert into conversations (id, kind, created_by, direct_key) values
        ('${direct}', 'direct', '${people.anna}', '${people.anna}:${people.boris}'), ('${group}', 'group', '${people.anna}', null);
      insert into conversation_members (conversation_id, user_id, role, sees_since, left_at) values
        ('${direct}', '${people.anna}', 'member', '2020-01-01', null),
        ('${direct}', '${people.boris}', 'member', '2020-01-01', null),
        ('${group}', '${people.anna}', 'owner', '2020-01-01', null),
        ('${group}', '${people.boris}', 'admin', '2020-01-01', null),
        ('${group}', '${people.vera}', 'member', '2024-01-01', null),
        ('${group}', '${people.gleb}', 'member', '2020-01-01', '2024-01-01');
      ${saying(said.anna, direct, 'anna')}; ${saying(said.boris, direct, 'boris')};
      ${saying(said.group, group, 'anna')}; ${saying(said.beforeVera, group, 'anna')};
      ${saying(said.expired, direct, 'anna')}; ${saying(said.gleb, group, 'gleb')};
      update messages set created_at = '2023-01-01' where id in ('${said.beforeVera}', '${said.gleb}');
      update messages set expires_at = '2023-01-01' where id = '${said.expired}';
      insert into message_reactions values ('${said.anna}', '${people.boris}', '👍');
      insert into message_receipts (message_id, user_id) values
        ('${said.anna}', '${people.boris}'), ('${said.gleb}', '${people.boris}');
      insert into audio_calls (id, conversation_id, caller_id, media_kind, status)
        values ('${call}', '${group}', '${people.anna}', 'audio', 'ringing');
      insert into audio_call_participants (call_id, user_id, status) values ('${call}', '${people.anna}', 'joined'),
        ('${call}', '${people.boris}', 'invited'), ('${call}', '${people.vera}', 'invited');
      insert into audio_call_signals (call_id, sender_id, target_user_id, kind, payload) values
        ('${call}', '${people.anna}', '${people.boris}', 'offer', '{}'), ('${call}', '${people.anna}', null, 'ice', '{}');
      insert into ai_rooms (conversation_id) values ('${group}');
      insert into auth.sessions (id, user_id) values ('${sessionOf('annaElsewhere')}', '${people.anna}');
      insert into private.ended_sessions values ('${sessionOf('annaElsewhere')}');
      insert into devices (id, user_id, name, public_key, signed_out_at)
        values ('${elsewhere}', '${people.anna}', 'Компьютер', '${publicKey('e')}', now());
      insert into conversation_device_keys values
        ('${direct}', '${deviceOf('boris')}', '${deviceOf('anna')}', 'e', 'k', 'n', 'a', 1, '${publicKey('b')}');
      insert into conversation_key_requests values ('${direct}', '${deviceOf('anna')}', '${people.anna}', now());
      insert into ai_projects (id, owner_id, name) values ('${ai.project}', '${people.anna}', 'Магазин');
      insert into ai_project_rooms (project_id, conversation_id, task, category, autonomy_level)
        values ('${ai.project}', '${group}', 'Продавать больше', 'sales', 'approval');
      insert into ai_project_connections (id, project_id, connection_type, display_name, status) values
        ('${ai.server}', '${ai.project}', 'ssh-server', 'Сервер', 'connected'),
        ('${ai.mail}', '${ai.project}', 'gmail', 'Почта', 'connected');
      insert into ai_browser_sessions (project_id, name, site_origin, status)
        values ('${ai.project}', 'Банк', 'https://bank.example', 'active');
      insert into ai_room_connection_grants values ('${group}', '${ai.server}', 'approval', '${people.anna}');
      insert into ai_agents (project_id, template_id, name, autonomy_level)
        values ('${ai.project}', '${ai.agent}', 'Маркетолог', 'approval');
      insert into ai_room_agent_installations (conversation_id, template_id, autonomy_level)
        values ('${group}', '${ai.agent}', 'approval');
      insert into ai_room_brains (conversation_id) values ('${group}');
      insert into ai_room_workflows (id, conversation_id, version, title, goal, description, status)
        values ('${ai.workflow}', '${group}', 1, 'План', '', '', 'active');
      insert into ai_room_workflow_steps (id, workflow_id, step_key, position, title, objective, risk_level,
        approval_policy, waiting_mode) values ('${id(66)}', '${ai.workflow}', 'find', 0, 'Найти', '', 'low', 'inherit', 'none');
      insert into ai_room_workflow_runs (workflow_id, conversation_id, trigger_type)
        values ('${ai.workflow}', '${group}', 'schedule');
      insert into ai_agent_memory_scopes (id, conversation_id, owner_id, safe_memory)
        values ('${ai.memory}', '${group}', '${people.vera}', '{"kind": "fact", "text": "Скидка только по пятницам"}');
      insert into ai_room_brain_events (conversation_id, event_type, safe_summary) values ('${group}', 'plan_ready', 'План готов');
      insert into private.ai_tasks (id, conversation_id, owner_id, request_key, status, due_at, waits_for) values
        ('${ai.task}', '${group}', '${people.vera}', 'k', 'waiting_input', null, '{"questions": {"q": 2}}');
      truncate realtime.changes`)
  }

  await populate()
  return { database, query, as, tryAs, populate, close }
}

export function asCaller(caller: Caller) {
  if (caller === 'nobody') return `set local role anon; set local request.jwt.claims = '{"role":"anon"}'`
  const sub = caller === 'annaElsewhere' ? people.anna : people[caller]
  const claims = JSON.stringify({ sub, role: 'authenticated', session_id: sessionOf(caller) })
  return `set local role authenticated; set local request.jwt.claims = '${claims}'`
}

export const saying = (message: string, conversation: string, sender: Person) =>
  `insert into messages (id, conversation_id, sender_id, kind, ciphertext, nonce, aad)
   values ('${message}', '${conversation}', '${people[sender]}', 'text', 'c', 'n', 'a')`
