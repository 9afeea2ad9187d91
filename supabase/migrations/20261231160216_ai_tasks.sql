-- What the Brain is asked to do, from the first word to the answer. Texts are sealed: they come out of encrypted chats.

create function private.is_over(status text) returns boolean
language sql immutable parallel safe set search_path = '' as $$
  select status in ('completed', 'partial', 'failed', 'cancelled')
$$;

create table private.ai_tasks (
  id uuid primary key default gen_random_uuid(),
  conversation_id uuid not null references public.conversations on delete cascade,
  owner_id uuid not null references public.profiles on delete cascade,
  request_key text not null,
  -- of a schedule; nobody's own request then
  run_id uuid references public.ai_room_workflow_runs on delete set null,
  status text not null default 'queued' check (status in ('queued', 'planning', 'running', 'verifying',
    'waiting_external', 'waiting_retry', 'waiting_input', 'waiting_approval', 'paused', 'uncertain',
    'completed', 'partial', 'failed', 'cancelled')),
  revision integer not null default 1,
  plan_version integer not null default 1,
  budget_eur numeric not null default 1,
  cost_eur numeric not null default 0,
  -- numbers alone: {"questions": {id: version}, "review": id}
  waits_for jsonb not null default '{}',
  card text,
  log text,
  -- empty while a person has to act
  due_at timestamptz default now(),
  lease uuid,
  leased_until timestamptz,
  failures integer not null default 0,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (owner_id, request_key)
);
create index ai_tasks_due on private.ai_tasks (due_at) where due_at is not null;
create index ai_tasks_newest on private.ai_tasks (conversation_id, created_at desc);
create index ai_tasks_run on private.ai_tasks (run_id);

/* One use of a tool, written down before it begins: what may have left a mark outside is never done twice. */
create table private.ai_operations (
  id uuid primary key default gen_random_uuid(),
  task_id uuid not null references private.ai_tasks on delete cascade,
  call_id text not null,
  plan_version integer not null,
  tool_key text not null,
  operation text not null check (operation in ('read', 'draft', 'write', 'external_action')),
  state text not null default 'started' check (state in ('started', 'succeeded', 'failed')),
  result text,
  cost_eur numeric not null default 0,
  unique (task_id, call_id)
);

/* What a task was given and what it made. The bytes lie sealed in the media store. */
create table private.ai_files (
  task_id uuid references private.ai_tasks on delete cascade,
  id text,
  path text not null unique,
  role text not null check (role in ('input', 'result')),
  kind text not null check (kind in ('image', 'document', 'audio')),
  name text,
  mime_type text not null,
  byte_length integer not null,
  width integer,
  height integer,
  stored boolean not null default false,
  primary key (task_id, id)
);

-- the hourly sweep takes the bytes once nothing names them any more
alter table private.media_objects drop constraint media_objects_scope_check;
alter table private.media_objects add constraint media_objects_scope_check
  check (scope in ('attachment', 'profile-avatar', 'group-avatar', 'brain'));
create or replace function private.is_shown(file private.media_objects) returns boolean
language sql stable set search_path = '' as $$
  select case file.scope
    when 'attachment' then exists (select from public.messages m join public.conversations c on c.id = m.conversation_id
      where m.id = file.message_id)
    when 'profile-avatar' then exists (select from public.profiles where id = file.owner_id and avatar_path = file.path)
    when 'brain' then exists (select from private.ai_files f where f.path = file.path and f.stored)
    else exists (select from public.conversations where id = file.conversation_id and avatar_path = file.path) end
$$;

create function private.ai_file_kept() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into private.media_objects (path, scope, owner_id, byte_size, ready, named)
    select new.path, 'brain', t.owner_id, greatest(new.byte_length, 1), true, true
      from private.ai_tasks t where t.id = new.task_id
    on conflict (path) do nothing;
  return null;
end $$;
create trigger ai_file_kept after insert or update on private.ai_files for each row
  when (new.stored) execute function private.ai_file_kept();

/* Which results have become messages. They outlive those: an answer that somebody deleted doesn't come back. */
create table private.ai_deliveries (
  conversation_id uuid references public.conversations on delete cascade,
  source_id text,
  message_id uuid not null,
  primary key (conversation_id, source_id)
);
insert into private.ai_deliveries
  select c.id, coalesce(source_ai_brain_task_id, source_ai_brain_operation_id, source_ai_video_job_id), m.id
  from public.messages m join public.conversations c on c.id = m.conversation_id
  where source_ai_brain_task_id is not null or source_ai_brain_operation_id is not null
    or source_ai_video_job_id is not null
  on conflict do nothing;

/* A model endpoint of somebody's own. */
create table private.ai_provider_connections (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references public.profiles on delete cascade,
  display_name text not null,
  base_url text not null,
  model_id text not null,
  sealed text not null,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
create index ai_provider_connections_user on private.ai_provider_connections (user_id);

-- The life of a task.

create function private.ai_task_changes() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.updated_at := now();
  if private.is_over(new.status) then
    new.due_at := null;
    new.lease := null;
    new.leased_until := null;
    new.waits_for := '{}';
    new.log := null;
  end if;
  return new;
end $$;
create trigger ai_task_changes before update on private.ai_tasks
  for each row execute function private.ai_task_changes();

/* Its owner's pages hear of it, and the run that it belongs to goes along. */
create function private.ai_task_moved() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into public.ai_brain_task_events (actor_id, conversation_id, task_id, status)
    values (new.owner_id, new.conversation_id, new.id, new.status);
  update public.ai_room_workflow_runs set
      status = case
        when new.status = 'queued' then 'pending'
        when new.status in ('waiting_input', 'waiting_approval', 'paused', 'uncertain') then 'waiting'
        when new.status in ('completed', 'partial') then 'completed'
        when private.is_over(new.status) then 'failed'
        else 'running' end,
      current_step_key = case when new.status in ('planning', 'running', 'verifying', 'waiting_external', 'waiting_retry')
        then 'executing' end,
      started_at = case when new.status <> 'queued' then coalesce(started_at, now()) end,
      finished_at = case when private.is_over(new.status) then now() end
    where id = new.run_id;
  return null;
end $$;
create trigger ai_task_begun after insert on private.ai_tasks for each row execute function private.ai_task_moved();
create trigger ai_task_moved after update on private.ai_tasks for each row
  when (old.status is distinct from new.status) execute function private.ai_task_moved();

create function private.claim_ai_task(wanted uuid default null) returns setof private.ai_tasks
language sql set search_path = '' as $$
  update private.ai_tasks set lease = gen_random_uuid(), leased_until = now() + interval '3 minutes',
    revision = revision + case status when 'queued' then 1 else 0 end,
    status = case status when 'queued' then 'planning' else status end
  where id = (select id from private.ai_tasks
    where due_at <= now() and (leased_until is null or leased_until < now()) and (wanted is null or id = wanted)
    order by due_at limit 1 for update skip locked)
  returning *
$$;

/* Whoever works on them finds the lease gone, and drops what it has. */
create function private.cancel_ai_tasks(room uuid, person uuid, task uuid default null) returns void
language sql set search_path = '' as $$
  update private.ai_tasks set status = 'cancelled', revision = revision + 1
  where conversation_id = room and owner_id = person and (task is null or id = task) and not private.is_over(status)
$$;

/* Schedules whose time has come. What was missed isn't made up for, but for one run up to an hour late. */
create function private.start_due_runs() returns void
language plpgsql set search_path = '' as $$
declare
  flow public.ai_room_workflows;
  run uuid;
begin
  for flow in select * from public.ai_room_workflows where next_run_at <= now() and status = 'active'
    order by next_run_at limit 100 for update skip locked loop
    update public.ai_room_workflows set next_run_at = private.next_slot(flow.trigger_definition, now()) where id = flow.id;
    continue when flow.next_run_at < now() - interval '1 hour' or flow.run_as is null
      or not private.has_joined(flow.run_as, flow.conversation_id)
      or exists (select from private.ai_tasks t join public.ai_room_workflow_runs r on r.id = t.run_id
        where r.workflow_id = flow.id and not private.is_over(t.status));
    insert into public.ai_room_workflow_runs (workflow_id, conversation_id, trigger_type)
      values (flow.id, flow.conversation_id, 'schedule') returning id into run;
    insert into private.ai_tasks (conversation_id, owner_id, request_key, run_id)
      values (flow.conversation_id, flow.run_as, 'run:' || run, run);
  end loop;
end $$;

-- Results become messages, once.

create function private.brain_delivered() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  source text := coalesce(new.source_ai_brain_task_id, new.source_ai_brain_operation_id, new.source_ai_video_job_id);
begin
  insert into private.ai_deliveries values (new.conversation_id, source, new.id) on conflict do nothing;
  if not found then
    raise exception using errcode = '23505', message = 'Этот результат уже в чате.', hint = 'for_people';
  end if;
  return null;
end $$;
create trigger brain_delivered after insert on public.messages for each row
  when (new.source_ai_brain_task_id is not null or new.source_ai_brain_operation_id is not null
    or new.source_ai_video_job_id is not null)
  execute function private.brain_delivered();

/* The message's id only for who can still see it. */
create function private.delivery(room uuid, source text) returns jsonb
language sql stable set search_path = '' as $$
  select jsonb_build_object('delivered', receipt.message_id is not null, 'messageId', m.id)
  from (select) one left join private.ai_deliveries receipt on receipt.conversation_id = room and receipt.source_id = source
  left join public.conversation_members member on member.conversation_id = room and member.user_id = private.uid()
  left join public.messages m on m.id = receipt.message_id and m.conversation_id = room
    and m.created_at >= member.sees_since and (m.expires_at is null or m.expires_at > now())
$$;

create or replace function public.brain_text_delivery_state(p_conversation_id uuid, p_task_id text) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
begin
  perform private.require_member(p_conversation_id);
  return private.delivery(p_conversation_id, p_task_id) || jsonb_build_object('enabled', exists (
    select from private.ai_tasks where conversation_id = p_conversation_id and id::text = p_task_id
      and private.is_over(status)));
end $$;

create or replace function public.brain_image_delivery_state(p_conversation_id uuid, p_operation_id text) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
begin
  perform private.require_member(p_conversation_id);
  return private.delivery(p_conversation_id, p_operation_id);
end $$;

-- What pages ask for.

/* Tasks of others only when they run by a schedule, which everybody steers who may change it. */
create function private.may_steer(person uuid, task private.ai_tasks) returns boolean
language sql stable set search_path = '' as $$
  select exists (select from public.conversation_members m
    where m.conversation_id = task.conversation_id and m.user_id = person and m.left_at is null
      and (task.owner_id = person
        or task.run_id is not null and (m.role in ('owner', 'admin') or m.can_manage_ai_project)))
$$;

create function public.brain_room_activity(p_room_ids uuid[]) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
begin
  if cardinality(p_room_ids) > 100 then
    raise exception 'За один раз можно спросить не больше чем о ста комнатах.' using hint = 'for_people';
  end if;
  return jsonb_build_object('version', 1, 'actorId', me, 'rooms', (
    select coalesce(jsonb_agg(jsonb_build_object('conversationId', room, 'counts', (
      select coalesce(jsonb_object_agg(status, count), '{}') from (
        select t.status, count(*) from private.ai_tasks t
        where t.conversation_id = room and not private.is_over(t.status) and private.may_steer(me, t)
        group by t.status) counted))), '[]')
    from (select distinct room from unnest(p_room_ids) room where private.has_joined(me, room)) asked));
end $$;

create function public.cancel_ai_room_question_task(p_conversation_id uuid, p_task_id uuid, p_question_id text,
  p_question_version integer, p_command_id uuid) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.require_member(p_conversation_id);
  task private.ai_tasks;
  command text;
begin
  select * into task from private.ai_tasks where id = p_task_id and conversation_id = p_conversation_id for update;
  if task.id is null or not private.may_steer(me, task) then
    perform private.refuse('Остановить можно только свою задачу.');
  end if;
  command := private.take_command(p_command_id, me,
    concat_ws(' ', 'question', p_task_id, p_question_id, p_question_version));
  if command = 'other' or command = 'new'
    and (task.waits_for #>> array['questions', p_question_id])::integer is distinct from p_question_version then
    raise exception 'Вопрос уже закрыт.' using hint = 'for_people';
  end if;
  perform private.cancel_ai_tasks(p_conversation_id, task.owner_id, task.id);
  return jsonb_build_object('taskId', p_task_id, 'status', 'cancelled');
end $$;

grant execute on function public.brain_room_activity(uuid[]),
  public.cancel_ai_room_question_task(uuid, uuid, text, integer, uuid) to authenticated;

-- What the chat forgets, the Brain forgets.

create function private.brain_forgets() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from private.ai_tasks where conversation_id = new.id;
  delete from public.ai_agent_memory_scopes where conversation_id = new.id and source_type = 'brain';
  update public.ai_room_brains set safe_memory = '{}', memory_version = memory_version + 1
    where conversation_id = new.id and safe_memory <> '{}';
  return null;
end $$;
create trigger brain_forgets after update of history_cleared_at on public.conversations
  for each row execute function private.brain_forgets();

create function private.brain_loses_member() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform private.cancel_ai_tasks(new.conversation_id, new.user_id);
  update public.ai_room_workflows set next_run_at = null, run_as = null,
      trigger_definition = trigger_definition || '{"enabled": false}',
      policy = policy - 'automationAuthorization'
    where conversation_id = new.conversation_id and run_as = new.user_id;
  return null;
end $$;
create trigger brain_loses_member after update of left_at on public.conversation_members for each row
  when (old.left_at is null and new.left_at is not null) execute function private.brain_loses_member();

-- once a minute, with everything else that is cleaned away
create function private.forget_ai_tasks() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from private.ai_tasks t using public.conversations c
    where c.id = t.conversation_id and private.is_over(t.status)
      and t.updated_at < now() - coalesce(make_interval(mins => c.retention_minutes), interval '30 days');
  -- one that waits for a person goes on from its goal and plan
  update private.ai_tasks t set log = null from public.conversations c
    where c.id = t.conversation_id and t.due_at is null and t.log is not null
      and t.updated_at < now() - make_interval(mins => c.retention_minutes);
  delete from private.ai_files f using private.ai_tasks t
    where t.id = f.task_id and f.role = 'input' and private.is_over(t.status) and t.updated_at < now() - interval '1 day';
  delete from private.ai_commands where at < now() - interval '30 days';
  delete from public.ai_brain_task_events where created_at < now() - interval '1 day';
  return null;
end $$;
create trigger forget_ai_tasks after update on private.chores
  for each row execute function private.forget_ai_tasks();

-- What an agent may do.

/* Whether an agent of this room may use a tool: "free", "asked" when a person has to agree each time, or "refused".
   The strictest word counts: the room's, the agent's bounds, the service's grant, the tool's own danger. The Brain
   itself has no bounds but the room's. */
create function private.tool_right(room uuid, agent text, tool text, connection uuid default null) returns text
language sql stable set search_path = '' as $$
  with wanted as (select *, operation in ('write', 'external_action') as marks from private.ai_tools where key = tool),
  installed as (
    select i.autonomy_level, i.permission_ceiling as in_room, own.permission_ceiling as own, t.permission_defaults as usual
    from public.ai_room_agent_installations i join public.ai_agent_templates t on t.id = i.template_id
    left join public.ai_user_agent_instances own on own.id = i.instance_id
    where i.conversation_id = room and i.template_id = agent),
  granted as (
    select g.permission_mode from public.ai_room_connection_grants g join public.ai_project_connections c on c.id = g.connection_id
    join wanted on c.connection_type = any (wanted.connection_types)
    where g.conversation_id = room and g.connection_id = connection and c.status = 'connected'),
  words as (
    select case level when 'advice' then 'refused' when 'autonomous' then 'free' else 'asked' end as word
      from wanted, lateral (select private.room_autonomy(room) as level union all select autonomy_level from installed) l
      where marks
    union all
    select case mode when 'auto' then 'free' when 'blocked' then 'refused'
        when 'read_only' then case operation when 'read' then 'free' else 'refused' end
        -- the agent's usual bounds were chosen by nobody: the room decides
        else case when usual ->> bound = mode then 'free' else 'asked' end end
      from wanted, installed, unnest(array[operation, area]) bound,
        lateral (values (in_room ->> bound), (own ->> bound)) given(mode)
      where mode is not null
    union all
    select 'refused' where agent <> 'ruvo-brain' and not exists (select from installed)
    union all
    select case permission_mode when 'auto' then 'free' when 'read_only' then case operation when 'read' then 'free' else 'refused' end
        else case when marks then 'asked' else 'free' end end
      from granted, wanted
    union all
    select 'refused' from wanted where connection_types <> '{}' and not exists (select from granted)
    union all
    select 'asked' from wanted where dangerous
    union all
    select 'refused' from public.ai_rooms
      where conversation_id = room and (tool = 'web.read' and not allow_web or tool = 'image.generate' and not allow_images))
  select case when not exists (select from wanted) or exists (select from words where word = 'refused') then 'refused'
    when exists (select from words where word = 'asked') then 'asked' else 'free' end
$$;
