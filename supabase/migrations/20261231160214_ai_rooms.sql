-- What a room's Brain works from: its agents, its plan, what has run and what it remembers.

create table public.ai_room_agent_installations (
  conversation_id uuid references public.conversations on delete cascade,
  template_id text references public.ai_agent_templates on delete cascade,
  instance_id uuid references public.ai_user_agent_instances on delete set null,
  installed_by uuid references public.profiles on delete set null,
  autonomy_level text not null check (autonomy_level in ('advice', 'approval', 'autonomous')),
  permission_ceiling jsonb not null default '{}',
  capability_grants text[] not null default '{}',
  updated_at timestamptz not null default now(),
  primary key (conversation_id, template_id)
);
create index ai_room_agent_installations_template on public.ai_room_agent_installations (template_id);
create index ai_room_agent_installations_instance on public.ai_room_agent_installations (instance_id);
create index ai_room_agent_installations_installed_by on public.ai_room_agent_installations (installed_by);

create table public.ai_room_brains (
  conversation_id uuid primary key references public.conversations on delete cascade,
  display_name text not null default 'Talvek Brain',
  icon_key text not null default 'brain-spark',
  objective text not null default '',
  autonomy_level text not null default 'approval' check (autonomy_level in ('advice', 'approval', 'autonomous')),
  status text not null default 'active',
  memory_version integer not null default 1,
  workflow_version integer not null default 1,
  safe_memory jsonb not null default '{}',
  model_strategy jsonb,
  updated_at timestamptz not null default now()
);

create table public.ai_room_workflows (
  id uuid primary key default gen_random_uuid(),
  conversation_id uuid not null references public.conversations on delete cascade,
  version integer not null,
  title text not null,
  goal text not null,
  description text not null,
  -- a field that isn't given is left out: the page can't read an empty one
  trigger_definition jsonb not null default '{}',
  policy jsonb not null default '{}',
  status text not null check (status in ('active', 'inactive')),
  compiled_from text,
  activated_at timestamptz,
  created_at timestamptz not null default now(),
  next_run_at timestamptz,
  -- who switched the schedule on: it works in their name
  run_as uuid references public.profiles on delete set null,
  unique (conversation_id, version)
);
create unique index ai_room_workflows_active on public.ai_room_workflows (conversation_id) where status = 'active';
create index ai_room_workflows_due on public.ai_room_workflows (next_run_at) where next_run_at is not null;
create index ai_room_workflows_run_as on public.ai_room_workflows (run_as);

create table public.ai_room_workflow_steps (
  id uuid primary key,
  workflow_id uuid not null references public.ai_room_workflows on delete cascade,
  step_key text not null,
  position integer not null,
  title text not null,
  objective text not null,
  agent_template_id text,
  connection_types text[] not null default '{}',
  tool_keys text[] not null default '{}',
  risk_level text not null,
  approval_policy text not null,
  waiting_mode text not null,
  unique (workflow_id, step_key)
);

create table public.ai_room_workflow_step_dependencies (
  step_id uuid references public.ai_room_workflow_steps on delete cascade,
  depends_on_step_id uuid references public.ai_room_workflow_steps on delete cascade,
  workflow_id uuid not null references public.ai_room_workflows on delete cascade,
  primary key (step_id, depends_on_step_id)
);
create index ai_room_workflow_step_dependencies_needed on public.ai_room_workflow_step_dependencies (depends_on_step_id);
create index ai_room_workflow_step_dependencies_workflow on public.ai_room_workflow_step_dependencies (workflow_id);

create table public.ai_room_workflow_runs (
  id uuid primary key default gen_random_uuid(),
  workflow_id uuid not null references public.ai_room_workflows on delete cascade,
  conversation_id uuid not null references public.conversations on delete cascade,
  trigger_type text not null,
  status text not null default 'pending'
    check (status in ('pending', 'running', 'waiting', 'completed', 'failed', 'blocked')),
  safe_result jsonb not null default '{}',
  current_step_key text,
  started_at timestamptz,
  finished_at timestamptz,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
create index ai_room_workflow_runs_newest on public.ai_room_workflow_runs (conversation_id, created_at desc);
create index ai_room_workflow_runs_workflow on public.ai_room_workflow_runs (workflow_id);

create table public.ai_agent_memory_scopes (
  id uuid primary key default gen_random_uuid(),
  conversation_id uuid not null references public.conversations on delete cascade,
  owner_id uuid not null references public.profiles on delete cascade,
  agent_template_id text,
  scope_type text not null default 'room',
  source_type text not null default 'brain',
  status text not null default 'active' check (status in ('active', 'disabled', 'forgotten', 'superseded')),
  version integer not null default 1,
  safe_memory jsonb not null,
  -- of what it says: a text that was forgotten isn't remembered again
  digest text,
  updated_at timestamptz not null default now()
);
create index ai_agent_memory_scopes_newest on public.ai_agent_memory_scopes (conversation_id, owner_id, updated_at desc);
create index ai_agent_memory_scopes_owner on public.ai_agent_memory_scopes (owner_id);

create table public.ai_room_brain_events (
  id bigint generated always as identity primary key,
  conversation_id uuid not null references public.conversations on delete cascade,
  event_type text not null,
  safe_summary text not null,
  created_at timestamptz not null default now()
);
create index ai_room_brain_events_newest on public.ai_room_brain_events (conversation_id, created_at desc);

/* Tells a person's pages that a task of theirs has come further. */
create table public.ai_brain_task_events (
  id bigint generated always as identity primary key,
  actor_id uuid not null references public.profiles on delete cascade,
  conversation_id uuid not null references public.conversations on delete cascade,
  task_id text not null,
  status text not null,
  created_at timestamptz not null default now()
);
create index ai_brain_task_events_actor on public.ai_brain_task_events (actor_id);
create index ai_brain_task_events_conversation on public.ai_brain_task_events (conversation_id);
create index ai_brain_task_events_age on public.ai_brain_task_events (created_at);

create trigger agent_taken before insert on public.ai_room_agent_installations
  for each row execute function private.agent_taken();
create trigger touch before insert or update on public.ai_room_agent_installations
  for each row execute function private.touch();
create trigger touch before update on public.ai_room_brains for each row execute function private.touch();
create trigger touch before update on public.ai_room_workflow_runs for each row execute function private.touch();
create trigger touch before update on public.ai_agent_memory_scopes for each row execute function private.touch();

create function private.room_autonomy(room uuid) returns text
language sql stable security definer set search_path = '' as $$
  select coalesce((select autonomy_level from public.ai_room_brains where conversation_id = room), 'approval')
$$;

/* How freely a room's agents act is said in one place, which managers alone can change. */
create function private.room_link_written() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  new.autonomy_level := private.room_autonomy(new.conversation_id);
  return new;
end $$;
create trigger room_link_written before insert or update on public.ai_project_rooms
  for each row execute function private.room_link_written();

-- Rights.

do $$
declare
  name text;
begin
  foreach name in array array['ai_room_agent_installations', 'ai_room_brains', 'ai_room_workflows',
    'ai_room_workflow_steps', 'ai_room_workflow_step_dependencies', 'ai_room_workflow_runs', 'ai_agent_memory_scopes',
    'ai_room_brain_events', 'ai_brain_task_events'] loop
    execute format('alter table public.%I enable row level security', name);
  end loop;
  foreach name in array array['ai_room_agent_installations', 'ai_room_brains', 'ai_room_workflows',
    'ai_room_workflow_runs', 'ai_room_brain_events'] loop
    execute format('create policy "the room''s members" on public.%I for select to authenticated
      using (conversation_id in (select private.my_conversations()))', name);
  end loop;
  foreach name in array array['ai_room_workflow_steps', 'ai_room_workflow_step_dependencies'] loop
    execute format('create policy "the room''s members" on public.%I for select to authenticated
      using (workflow_id in (select w.id from public.ai_room_workflows w))', name);
  end loop;
end $$;

grant select, insert, update, delete on public.ai_room_agent_installations to authenticated;
create policy "who may change the agents, with what is theirs" on public.ai_room_agent_installations
  for insert to authenticated
  with check (conversation_id in (select private.my_ai_rooms('agents')) and installed_by = (select private.uid())
    and (instance_id is null or exists (select from public.ai_user_agent_instances i
      where i.id = ai_room_agent_installations.instance_id and i.template_id = ai_room_agent_installations.template_id)));
create policy "who may change the agents" on public.ai_room_agent_installations for update to authenticated
  using (conversation_id in (select private.my_ai_rooms('agents')))
  with check (conversation_id in (select private.my_ai_rooms('agents')) and installed_by = (select private.uid())
    and (instance_id is null or exists (select from public.ai_user_agent_instances i
      where i.id = ai_room_agent_installations.instance_id and i.template_id = ai_room_agent_installations.template_id)));
create policy "who may change the agents, to remove" on public.ai_room_agent_installations for delete to authenticated
  using (conversation_id in (select private.my_ai_rooms('agents')));

grant select on public.ai_room_brains, public.ai_room_workflow_steps, public.ai_room_workflow_step_dependencies,
  public.ai_room_workflow_runs, public.ai_room_brain_events, public.ai_brain_task_events to authenticated;
grant select (id, conversation_id, version, title, goal, description, trigger_definition, policy, status, compiled_from,
  activated_at, created_at) on public.ai_room_workflows to authenticated;
grant select (id, conversation_id, owner_id, agent_template_id, scope_type, source_type, status, version, safe_memory,
  updated_at) on public.ai_agent_memory_scopes to authenticated;
create policy "own" on public.ai_agent_memory_scopes for select to authenticated
  using (owner_id = (select private.uid()) and conversation_id in (select private.my_conversations()));
create policy "own" on public.ai_brain_task_events for select to authenticated
  using (actor_id = (select private.uid()) and conversation_id in (select private.my_conversations()));

-- pages follow one room each: without these, a change wouldn't say of which it is
alter table public.ai_room_workflows replica identity full;
alter table public.ai_room_workflow_runs replica identity full;
alter table public.ai_agent_memory_scopes replica identity full;
alter table public.ai_room_brain_events replica identity full;
alter publication supabase_realtime add table public.ai_room_agent_installations, public.ai_room_brains,
  public.ai_room_workflows, public.ai_room_workflow_runs, public.ai_agent_memory_scopes, public.ai_room_brain_events,
  public.ai_brain_task_events;
