-- A room's plan is also saved by its Brain, once the person who asked for it has agreed.

create function private.save_room_plan(room uuid, plan jsonb, origin text) returns void
language plpgsql set search_path = '' as $$
declare
  flow uuid := gen_random_uuid();
  next_version integer;
  schedule jsonb;
begin
  if jsonb_typeof(plan -> 'steps') is distinct from 'array' or octet_length(plan::text) > 400000
    or jsonb_array_length(plan -> 'steps') not between 1 and 60 then
    raise data_exception;
  end if;
  if exists (select from jsonb_to_recordset(plan -> 'steps') as step("toolKeys" text[]), unnest("toolKeys") tool
    where tool not in (select key from private.ai_tools)) then
    raise exception 'Workflow contains an unavailable tool';
  end if;
  if exists (select from jsonb_to_recordset(plan -> 'steps') as step("toolKeys" text[], "connectionTypes" text[])
    join private.ai_tools tool on tool.key = any ("toolKeys")
    where tool.connection_types <> '{}' and not tool.connection_types && coalesce("connectionTypes", '{}')) then
    raise exception 'Workflow agent cannot use a declared tool';
  end if;

  -- the row's lock gives each plan a number of its own
  insert into public.ai_room_brains (conversation_id) values (room) on conflict do nothing;
  perform from public.ai_room_brains where conversation_id = room for update;
  select coalesce(max(version), 0) + 1 into next_version
    from public.ai_room_workflows where conversation_id = room;
  update public.ai_room_brains set workflow_version = next_version where conversation_id = room;

  -- the times stay for the new plan, but it runs by itself only when somebody has switched that on for it
  select jsonb_object_agg(key, value) into schedule from public.ai_room_workflows w, jsonb_each(w.trigger_definition)
    where w.conversation_id = room and w.status = 'active'
      and key in ('timezone', 'times', 'weeklySlots', 'startsOn', 'endsOn');
  update public.ai_room_workflows set status = 'inactive', next_run_at = null
    where conversation_id = room and status = 'active';
  insert into public.ai_room_workflows (id, conversation_id, version, title, goal, description, trigger_definition,
      policy, status, compiled_from, activated_at)
    values (flow, room, next_version, coalesce(plan ->> 'title', ''),
      coalesce(plan ->> 'goal', ''), coalesce(plan ->> 'description', ''),
      coalesce(schedule, '{}') || jsonb_strip_nulls(jsonb_build_object(
        'type', coalesce(plan #>> '{trigger,type}', 'manual'), 'enabled', false,
        'schedule', plan #> '{trigger,schedule}', 'event', plan #> '{trigger,event}')),
      coalesce(plan -> 'policy', '{}') - 'automationAuthorization' - 'scheduleAuthorization',
      'active', origin, now());

  insert into public.ai_room_workflow_steps (id, workflow_id, step_key, position, title, objective, agent_template_id,
      connection_types, tool_keys, risk_level, approval_policy, waiting_mode)
    select gen_random_uuid(), flow, step.key, step.position, coalesce(step.title, ''), coalesce(step.objective, ''),
      nullif(step."agentId", ''), coalesce(step."connectionTypes", '{}'), coalesce(step."toolKeys", '{}'),
      coalesce(step.risk, 'low'), coalesce(step.approval, 'inherit'), coalesce(step."waitingFor", 'none')
    from jsonb_to_recordset(plan -> 'steps') as step(key text, position integer, title text, objective text,
      "agentId" text, "connectionTypes" text[], "toolKeys" text[], risk text, approval text, "waitingFor" text);
  insert into public.ai_room_workflow_step_dependencies (step_id, depends_on_step_id, workflow_id)
    select later.id, earlier.id, flow
    from jsonb_to_recordset(plan -> 'steps') as step(key text, "dependsOn" text[])
    join public.ai_room_workflow_steps later on later.workflow_id = flow and later.step_key = step.key
    join public.ai_room_workflow_steps earlier on earlier.workflow_id = flow and earlier.step_key = any (step."dependsOn")
    where earlier.position < later.position;
exception when data_exception or integrity_constraint_violation then
  raise exception 'План комнаты не удалось прочитать.' using hint = 'for_people';
end $$;

create or replace function public.save_ai_room_brain_plan(target_conversation_id uuid, target_objective text,
  target_autonomy text, target_plan jsonb, target_compiled_from text) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform private.require_ai_room(target_conversation_id, 'agents');
  perform private.save_room_plan(target_conversation_id, target_plan, target_compiled_from);
  update public.ai_room_brains set objective = left(coalesce(target_objective, ''), 8000)
    where conversation_id = target_conversation_id;
  if target_autonomy in ('advice', 'approval', 'autonomous')
    and target_conversation_id in (select private.my_ai_rooms('all')) then
    perform private.set_room_autonomy(target_conversation_id, target_autonomy);
  end if;
end $$;

/* Whether somebody may change the agents of a room and their plan. */
create function private.manages_agents(person uuid, room uuid) returns boolean
language sql stable set search_path = '' as $$
  select exists (select from public.conversation_members m where m.conversation_id = room and m.user_id = person
    and m.left_at is null and (m.role in ('owner', 'admin') or m.can_manage_ai_agents))
$$;
