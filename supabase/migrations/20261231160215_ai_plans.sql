-- What people settle for a room's agents: how freely they act, by which plan, when, and with which models.

create table private.ai_tools (
  key text primary key,
  operation text not null check (operation in ('read', 'draft', 'write', 'external_action')),
  -- it works through one of these services, or through none
  connection_types text[] not null default '{}',
  -- what it touches, as people know it from the screen where they set an agent's bounds
  area text check (area in ('projectData', 'campaignDrafts', 'campaignChanges', 'messages', 'browser', 'payments')),
  -- payments, deletion, security: a person is always asked
  dangerous boolean not null default false
);
insert into private.ai_tools (key, operation, connection_types, area, dangerous) values
  ('web.read', 'read', '{}', null, false),
  ('image.generate', 'draft', '{}', 'campaignDrafts', false),
  ('database.read', 'read', '{subscription-backend}', 'projectData', false),
  ('server.command', 'external_action', '{ssh-server}', 'campaignChanges', true),
  ('repository.commit', 'write', '{github-repository}', 'campaignChanges', true),
  ('browser.submit', 'external_action', '{}', 'browser', true);

/* What was asked for with a number of its own is done once. "new", "again", or "other": the number was for another wish. */
create table private.ai_commands (
  command_id uuid primary key,
  user_id uuid not null references public.profiles on delete cascade,
  digest text not null,
  at timestamptz not null default now()
);
create index ai_commands_user on private.ai_commands (user_id);
create index ai_commands_age on private.ai_commands (at);

create function private.take_command(command uuid, person uuid, wish text) returns text
language plpgsql set search_path = '' as $$
declare
  wished text := md5(wish);
begin
  insert into private.ai_commands (command_id, user_id, digest) values (command, person, wished) on conflict do nothing;
  if found then
    return 'new';
  end if;
  return case when exists (select from private.ai_commands
    where command_id = command and user_id = person and digest = wished) then 'again' else 'other' end;
end $$;

create function private.require_ai_room(room uuid, allowed text) returns uuid
language plpgsql stable security definer set search_path = '' as $$
declare
  me uuid := private.require_member(room);
begin
  if room not in (select private.my_ai_rooms(allowed)) then
    perform private.refuse('У вас нет права менять это в комнате.');
  end if;
  return me;
end $$;

-- How freely agents act.

create function private.set_room_autonomy(room uuid, level text) returns void
language sql set search_path = '' as $$
  insert into public.ai_room_brains (conversation_id, autonomy_level) values (room, level)
    on conflict (conversation_id) do update set autonomy_level = excluded.autonomy_level;
  update public.ai_project_rooms set autonomy_level = level where conversation_id = room;
  update public.ai_room_agent_installations set autonomy_level = level where conversation_id = room;
  update public.ai_room_connection_grants
    set permission_mode = case level when 'advice' then 'read_only' when 'autonomous' then 'auto' else 'approval' end
    where conversation_id = room
$$;

create function public.set_ai_room_autonomy(target_conversation_id uuid, target_autonomy text) returns jsonb
language plpgsql security definer set search_path = '' as $$
begin
  -- a room is saved as a whole: whoever leaves the level as it is needs no right to change it
  perform private.require_ai_room(target_conversation_id,
    case when target_autonomy = private.room_autonomy(target_conversation_id) then 'project' else 'all' end);
  if coalesce(target_autonomy, '') not in ('advice', 'approval', 'autonomous') then
    raise exception 'Такой самостоятельности у агентов нет.' using hint = 'for_people';
  end if;
  perform private.set_room_autonomy(target_conversation_id, target_autonomy);
  return jsonb_build_object('roomId', target_conversation_id, 'autonomy', target_autonomy);
end $$;

-- The plan. Its two refusals about tools are known to the page, which then sends the plan without them.

create function public.save_ai_room_brain_plan(target_conversation_id uuid, target_objective text,
  target_autonomy text, target_plan jsonb, target_compiled_from text) returns void
language plpgsql security definer set search_path = '' as $$
declare
  flow uuid := gen_random_uuid();
  next_version integer;
  schedule jsonb;
begin
  perform private.require_ai_room(target_conversation_id, 'agents');
  if jsonb_typeof(target_plan -> 'steps') is distinct from 'array' or octet_length(target_plan::text) > 400000
    or jsonb_array_length(target_plan -> 'steps') not between 1 and 60 then
    raise data_exception;
  end if;
  if exists (select from jsonb_to_recordset(target_plan -> 'steps') as step("toolKeys" text[]), unnest("toolKeys") tool
    where tool not in (select key from private.ai_tools)) then
    raise exception 'Workflow contains an unavailable tool';
  end if;
  if exists (select from jsonb_to_recordset(target_plan -> 'steps') as step("toolKeys" text[], "connectionTypes" text[])
    join private.ai_tools tool on tool.key = any ("toolKeys")
    where tool.connection_types <> '{}' and not tool.connection_types && coalesce("connectionTypes", '{}')) then
    raise exception 'Workflow agent cannot use a declared tool';
  end if;

  -- the row's lock gives each plan a number of its own
  insert into public.ai_room_brains (conversation_id, objective)
    values (target_conversation_id, left(coalesce(target_objective, ''), 8000))
    on conflict (conversation_id) do update set objective = excluded.objective;
  if target_autonomy in ('advice', 'approval', 'autonomous')
    and target_conversation_id in (select private.my_ai_rooms('all')) then
    perform private.set_room_autonomy(target_conversation_id, target_autonomy);
  end if;
  select coalesce(max(version), 0) + 1 into next_version
    from public.ai_room_workflows where conversation_id = target_conversation_id;
  update public.ai_room_brains set workflow_version = next_version where conversation_id = target_conversation_id;

  -- the times stay for the new plan, but it runs by itself only when somebody has switched that on for it
  select jsonb_object_agg(key, value) into schedule from public.ai_room_workflows w, jsonb_each(w.trigger_definition)
    where w.conversation_id = target_conversation_id and w.status = 'active'
      and key in ('timezone', 'times', 'weeklySlots', 'startsOn', 'endsOn');
  update public.ai_room_workflows set status = 'inactive', next_run_at = null
    where conversation_id = target_conversation_id and status = 'active';
  insert into public.ai_room_workflows (id, conversation_id, version, title, goal, description, trigger_definition,
      policy, status, compiled_from, activated_at)
    values (flow, target_conversation_id, next_version, coalesce(target_plan ->> 'title', ''),
      coalesce(target_plan ->> 'goal', ''), coalesce(target_plan ->> 'description', ''),
      coalesce(schedule, '{}') || jsonb_strip_nulls(jsonb_build_object(
        'type', coalesce(target_plan #>> '{trigger,type}', 'manual'), 'enabled', false,
        'schedule', target_plan #> '{trigger,schedule}', 'event', target_plan #> '{trigger,event}')),
      coalesce(target_plan -> 'policy', '{}') - 'automationAuthorization' - 'scheduleAuthorization',
      'active', target_compiled_from, now());

  insert into public.ai_room_workflow_steps (id, workflow_id, step_key, position, title, objective, agent_template_id,
      connection_types, tool_keys, risk_level, approval_policy, waiting_mode)
    select gen_random_uuid(), flow, step.key, step.position, coalesce(step.title, ''), coalesce(step.objective, ''),
      nullif(step."agentId", ''), coalesce(step."connectionTypes", '{}'), coalesce(step."toolKeys", '{}'),
      coalesce(step.risk, 'low'), coalesce(step.approval, 'inherit'), coalesce(step."waitingFor", 'none')
    from jsonb_to_recordset(target_plan -> 'steps') as step(key text, position integer, title text, objective text,
      "agentId" text, "connectionTypes" text[], "toolKeys" text[], risk text, approval text, "waitingFor" text);
  insert into public.ai_room_workflow_step_dependencies (step_id, depends_on_step_id, workflow_id)
    select later.id, earlier.id, flow
    from jsonb_to_recordset(target_plan -> 'steps') as step(key text, "dependsOn" text[])
    join public.ai_room_workflow_steps later on later.workflow_id = flow and later.step_key = step.key
    join public.ai_room_workflow_steps earlier on earlier.workflow_id = flow and earlier.step_key = any (step."dependsOn")
    where earlier.position < later.position;
exception when data_exception or integrity_constraint_violation then
  raise exception 'План комнаты не удалось прочитать.' using hint = 'for_people';
end $$;

-- Models.

create function public.set_ai_room_video_model(target_conversation_id uuid, target_model_id text) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform private.require_ai_room(target_conversation_id, 'agents');
  if coalesce(target_model_id, '') not in ('gemini_omni_flash', 'kling3.0_pro', 'minimax_h3', 'wan3') then
    raise exception 'Такой модели видео нет.' using hint = 'for_people';
  end if;
  update public.ai_rooms set video_model_id = target_model_id where conversation_id = target_conversation_id;
end $$;

create function public.save_ai_room_brain_model_strategy(target_conversation_id uuid, target_model_strategy jsonb)
returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  saved jsonb;
begin
  perform private.require_ai_room(target_conversation_id, 'agents');
  if octet_length(target_model_strategy::text) > 20000 or coalesce(target_model_strategy ->> 'mode', '') not in
    ('auto', 'dynamic', 'fixed', 'custom', 'routing') then
    raise exception 'Такого выбора модели нет.' using hint = 'for_people';
  end if;
  insert into public.ai_room_brains (conversation_id, model_strategy)
    values (target_conversation_id, target_model_strategy)
    on conflict (conversation_id) do update set model_strategy = excluded.model_strategy
    returning model_strategy into saved;
  return saved;
end $$;

-- The schedule.

/* When it strikes next; null: never again. */
create function private.next_slot(trigger jsonb, after timestamptz) returns timestamptz
language sql stable set search_path = '' as $$
  with zone as (select trigger ->> 'timezone' as name),
  slots as (
    select (slot ->> 'day')::int as day, (slot ->> 'time')::time as time
      from jsonb_array_elements(trigger -> 'weeklySlots') slot
    union all
    select null, time::time from jsonb_array_elements_text(trigger -> 'times') time
      where coalesce(jsonb_array_length(trigger -> 'weeklySlots'), 0) = 0),
  days as (
    select first + n as date from zone, generate_series(0, 8) n, lateral (select greatest(
      (after at time zone name)::date, nullif(trigger ->> 'startsOn', '')::date) as first) begin)
  select min((date + time) at time zone name) from zone, days, slots
    where (day is null or day = extract(isodow from date))
      and date <= coalesce(nullif(trigger ->> 'endsOn', '')::date, 'infinity')
      and (date + time) at time zone name > after
$$;

/* A time of day reads "18:30", a date "2027-01-31". */
create function private.check_schedule(wanted jsonb) returns void
language plpgsql stable set search_path = '' as $$
declare
  clock text := '^([01][0-9]|2[0-3]):[0-5][0-9]$';
  slots jsonb := coalesce(wanted -> 'weeklySlots', '[]');
  day text;
begin
  if jsonb_typeof(slots) <> 'array' or jsonb_array_length(slots) > 24
    or jsonb_typeof(coalesce(wanted -> 'times', '[]')) <> 'array'
    or jsonb_array_length(coalesce(wanted -> 'times', '[]')) > 24
    or exists (select from jsonb_array_elements_text(wanted -> 'times') time where time is null or time !~ clock)
    or exists (select from jsonb_array_elements(slots) slot where jsonb_typeof(slot) <> 'object'
      or slot - 'day' - 'time' <> '{}' or coalesce(slot ->> 'day', '') !~ '^[1-7]$' or coalesce(slot ->> 'time', '') !~ clock)
    or (select count(distinct slot) <> count(*) from jsonb_array_elements(slots) slot) then
    raise data_exception;
  end if;
  foreach day in array array[coalesce(wanted ->> 'startsOn', ''), coalesce(wanted ->> 'endsOn', '')] loop
    if day <> '' and (day !~ '^\d{4}-\d{2}-\d{2}$' or day::date::text <> day) then
      raise data_exception;
    end if;
  end loop;
  if nullif(wanted ->> 'startsOn', '') > nullif(wanted ->> 'endsOn', '') then
    raise data_exception;
  end if;
  -- names only: the database would also take made-up ones with a number behind them
  if coalesce(wanted ->> 'timezone', '') !~ '^([A-Za-z_]+(/[A-Za-z0-9_+-]+)*)?$'
    or now() at time zone coalesce(nullif(wanted ->> 'timezone', ''), 'UTC') is null then
    raise data_exception;
  end if;
exception when data_exception then
  raise exception 'Расписание задано с ошибкой: проверьте время, даты и часовой пояс.' using hint = 'for_people';
end $$;

create function public.configure_ai_room_workflow_trigger(
  target_conversation_id uuid, target_enabled boolean, target_trigger jsonb) returns void
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.require_ai_room(target_conversation_id, 'project');
  kind text := coalesce(target_trigger ->> 'type', '');
  runs_alone boolean := coalesce(target_enabled, false) and kind <> 'manual';
  flow public.ai_room_workflows;
  definition jsonb;
  first_run timestamptz;
begin
  if kind not in ('manual', 'schedule', 'event') then
    raise exception 'Такого запуска нет.' using hint = 'for_people';
  end if;
  if runs_alone and kind = 'event' then
    raise exception 'Запуск по событию пока не работает: выберите расписание.' using hint = 'for_people';
  end if;
  perform private.check_schedule(target_trigger);
  definition := jsonb_strip_nulls(jsonb_build_object('type', kind, 'enabled', runs_alone,
    'event', target_trigger -> 'event', 'timezone', target_trigger -> 'timezone', 'times', target_trigger -> 'times',
    'weeklySlots', target_trigger -> 'weeklySlots', 'startsOn', target_trigger -> 'startsOn',
    'endsOn', target_trigger -> 'endsOn'));
  if runs_alone then
    first_run := private.next_slot(definition, now());
    if first_run is null then
      raise exception 'По этому расписанию не будет ни одного запуска.' using hint = 'for_people';
    end if;
  end if;
  select * into flow from public.ai_room_workflows
    where conversation_id = target_conversation_id and status = 'active' for update;
  if flow.id is null then
    raise exception 'У комнаты ещё нет плана, который можно запускать.' using hint = 'for_people';
  end if;
  update public.ai_room_workflows set trigger_definition = definition, next_run_at = first_run,
      run_as = case when runs_alone then me end,
      policy = policy || jsonb_build_object('automationAuthorization', jsonb_build_object(
        'enabled', runs_alone, 'workflowVersion', version, 'toolKeys', (select coalesce(jsonb_agg(distinct tool), '[]')
          from public.ai_room_workflow_steps s, unnest(s.tool_keys) tool where s.workflow_id = flow.id)))
    where id = flow.id;
end $$;

create function public.configure_ai_room_automation(
  target_conversation_id uuid, target_enabled boolean, target_timezone text, target_times text[]) returns void
language sql security definer set search_path = '' as $$
  select public.configure_ai_room_workflow_trigger(target_conversation_id, target_enabled,
    jsonb_build_object('type', 'schedule', 'timezone', target_timezone, 'times', to_jsonb(target_times)))
$$;

-- Memory. The page knows these four refusals by their words.

create function public.change_ai_room_memory_status(target_conversation_id uuid, target_memory_id uuid,
  target_expected_version integer, target_status text, target_command_id uuid) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
  memory public.ai_agent_memory_scopes;
  command text;
begin
  select * into memory from public.ai_agent_memory_scopes
    where id = target_memory_id and conversation_id = target_conversation_id and owner_id = me for update;
  if memory.id is null or not private.has_joined(me, target_conversation_id)
    or coalesce(target_status, '') not in ('active', 'disabled', 'forgotten') then
    raise exception using errcode = '42501', message = 'brain_memory_forbidden';
  end if;
  command := private.take_command(target_command_id, me,
    concat_ws(' ', 'memory', target_memory_id, target_expected_version, target_status));
  if command = 'other' then
    raise exception 'brain_memory_command_conflict';
  elsif command = 'new' then
    if memory.status = 'forgotten' and target_status <> 'forgotten' then
      raise exception 'brain_memory_forgotten';
    end if;
    if memory.version is distinct from target_expected_version then
      raise exception 'brain_memory_version_conflict';
    end if;
    update public.ai_agent_memory_scopes set status = target_status, version = version + 1,
        safe_memory = case target_status when 'forgotten' then '{}' else safe_memory end
      where id = memory.id returning * into memory;
  end if;
  return jsonb_build_object('memoryId', memory.id, 'conversationId', target_conversation_id,
    'commandId', target_command_id, 'status', target_status, 'version', target_expected_version + 1,
    'updatedAt', memory.updated_at);
end $$;

grant execute on function
  public.set_ai_room_autonomy(uuid, text),
  public.save_ai_room_brain_plan(uuid, text, text, jsonb, text),
  public.set_ai_room_video_model(uuid, text),
  public.save_ai_room_brain_model_strategy(uuid, jsonb),
  public.configure_ai_room_workflow_trigger(uuid, boolean, jsonb),
  public.configure_ai_room_automation(uuid, boolean, text, text[]),
  public.change_ai_room_memory_status(uuid, uuid, integer, text, uuid)
to authenticated;
