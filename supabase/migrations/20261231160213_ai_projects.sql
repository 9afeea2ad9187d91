-- Projects: what rooms and agents work with, and the services that are connected for it.

create table public.ai_projects (
  id uuid primary key default gen_random_uuid(),
  owner_id uuid not null default auth.uid() references public.profiles on delete cascade,
  name text not null check (char_length(name) between 1 and 80),
  description text check (char_length(description) <= 4000),
  is_personal boolean not null default false,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
create index ai_projects_owner on public.ai_projects (owner_id);

create table public.ai_project_members (
  project_id uuid references public.ai_projects on delete cascade,
  profile_id uuid references public.profiles on delete cascade,
  role text not null check (role in ('owner', 'admin', 'member')),
  primary key (project_id, profile_id)
);
create index ai_project_members_profile on public.ai_project_members (profile_id);

create table public.ai_project_rooms (
  project_id uuid references public.ai_projects on delete cascade,
  conversation_id uuid references public.conversations on delete cascade,
  task text not null check (char_length(task) <= 8000),
  category text not null check (char_length(category) <= 40),
  -- the room's own, repeated here
  autonomy_level text not null check (autonomy_level in ('advice', 'approval', 'autonomous')),
  connection_grants_required boolean not null default true,
  created_at timestamptz not null default now(),
  primary key (project_id, conversation_id)
);
create index ai_project_rooms_conversation on public.ai_project_rooms (conversation_id);

/* A service that somebody has connected; its secrets lie apart. */
create table public.ai_project_connections (
  id uuid primary key default gen_random_uuid(),
  project_id uuid references public.ai_projects on delete cascade,
  -- whose it is when it belongs to no project
  owner_id uuid references public.profiles on delete cascade,
  connection_type text not null,
  display_name text,
  status text not null check (status in ('pending', 'connected', 'expired', 'revoked')),
  settings jsonb not null default '{}',
  created_at timestamptz not null default now(),
  check (num_nonnulls(project_id, owner_id) = 1)
);
create unique index ai_project_connections_name
  on public.ai_project_connections (coalesce(project_id, owner_id), connection_type, lower(display_name))
  where status <> 'revoked';
create index ai_project_connections_project on public.ai_project_connections (project_id);
create index ai_project_connections_owner on public.ai_project_connections (owner_id);

/* Sealed by the functions of the service, as text: bytes would hold up a small database. */
create table private.ai_secrets (
  connection_id uuid primary key references public.ai_project_connections on delete cascade,
  sealed text not null
);

create table public.ai_browser_sessions (
  id uuid primary key default gen_random_uuid(),
  project_id uuid not null references public.ai_projects on delete cascade,
  name text not null,
  site_origin text not null,
  status text not null check (status in ('active', 'paused', 'takeover_required', 'expired')),
  last_active_at timestamptz not null default now()
);
create index ai_browser_sessions_project on public.ai_browser_sessions (project_id);

/* Which of its project's services a room may use, and how freely. */
create table public.ai_room_connection_grants (
  conversation_id uuid references public.conversations on delete cascade,
  connection_id uuid references public.ai_project_connections on delete cascade,
  permission_mode text not null check (permission_mode in ('read_only', 'approval', 'auto')),
  granted_by uuid references public.profiles on delete set null,
  updated_at timestamptz not null default now(),
  primary key (conversation_id, connection_id)
);
create index ai_room_connection_grants_connection on public.ai_room_connection_grants (connection_id);
create index ai_room_connection_grants_granted_by on public.ai_room_connection_grants (granted_by);

create table public.ai_agents (
  id uuid primary key default gen_random_uuid(),
  project_id uuid not null references public.ai_projects on delete cascade,
  template_id text not null references public.ai_agent_templates on delete cascade,
  instance_id uuid references public.ai_user_agent_instances on delete set null,
  installed_by uuid references public.profiles on delete set null,
  name text not null check (char_length(name) between 1 and 200),
  autonomy_level text not null check (autonomy_level in ('advice', 'approval', 'autonomous')),
  purpose text,
  response_style text,
  model_profile text,
  source_preset_version text,
  restrictions text[] not null default '{}',
  capabilities text[] not null default '{}',
  model_strategy jsonb,
  permission_ceiling jsonb,
  -- "archived": no longer installed
  status text not null default 'active',
  unique (project_id, template_id)
);
create index ai_agents_template on public.ai_agents (template_id);
create index ai_agents_instance on public.ai_agents (instance_id);
create index ai_agents_installed_by on public.ai_agents (installed_by);

-- Rights.

create function private.my_projects(roles text[]) returns setof uuid
language sql stable security definer set search_path = '' as $$
  select project_id from public.ai_project_members where profile_id = (select private.uid()) and role = any (roles)
$$;

/* AI rooms where the caller may change their agents ("agents"), their project and schedule ("project"), or everything
   ("all"): the group's managers, and members to whom the owner gave that right. */
create function private.my_ai_rooms(allowed text) returns setof uuid
language sql stable security definer set search_path = '' as $$
  select m.conversation_id from public.conversation_members m join public.ai_rooms using (conversation_id)
  where m.user_id = (select private.uid()) and m.left_at is null and (m.role in ('owner', 'admin')
    or allowed = 'agents' and m.can_manage_ai_agents or allowed = 'project' and m.can_manage_ai_project)
$$;
grant execute on function private.my_projects(text[]), private.my_ai_rooms(text) to authenticated;

alter table public.ai_projects enable row level security;
grant select, insert (name), update (name, updated_at), delete on public.ai_projects to authenticated;
create policy "members" on public.ai_projects for select to authenticated
  using (owner_id = (select private.uid()) or id in (select private.my_projects('{owner,admin,member}')));
create policy "as one's own" on public.ai_projects for insert to authenticated
  with check (owner_id = (select private.uid()));
create policy "its admins" on public.ai_projects for update to authenticated
  using (id in (select private.my_projects('{owner,admin}')));
create policy "its owner" on public.ai_projects for delete to authenticated
  using (owner_id = (select private.uid()));

alter table public.ai_project_members enable row level security;
grant select on public.ai_project_members to authenticated;
create policy "own" on public.ai_project_members for select to authenticated
  using (profile_id = (select private.uid()));

alter table public.ai_project_rooms enable row level security;
grant select, insert, update, delete on public.ai_project_rooms to authenticated;
create policy "the room's members" on public.ai_project_rooms for select to authenticated
  using (conversation_id in (select private.my_conversations()));
create policy "from an own project" on public.ai_project_rooms for insert to authenticated
  with check (conversation_id in (select private.my_ai_rooms('project'))
    and project_id in (select private.my_projects('{owner,admin}')));
create policy "to an own project" on public.ai_project_rooms for update to authenticated
  using (conversation_id in (select private.my_ai_rooms('project')))
  with check (conversation_id in (select private.my_ai_rooms('project'))
    and project_id in (select private.my_projects('{owner,admin}')));
create policy "who may change the room's project" on public.ai_project_rooms for delete to authenticated
  using (conversation_id in (select private.my_ai_rooms('project')));

alter table public.ai_project_connections enable row level security;
grant select (id, project_id, connection_type, display_name, status, created_at)
  on public.ai_project_connections to authenticated;
create policy "the project's members" on public.ai_project_connections for select to authenticated
  using (project_id in (select private.my_projects('{owner,admin,member}')));

alter table public.ai_browser_sessions enable row level security;
grant select on public.ai_browser_sessions to authenticated;
create policy "the project's members" on public.ai_browser_sessions for select to authenticated
  using (project_id in (select private.my_projects('{owner,admin,member}')));

alter table public.ai_room_connection_grants enable row level security;
grant select, insert, update, delete on public.ai_room_connection_grants to authenticated;
create policy "the room's members" on public.ai_room_connection_grants for select to authenticated
  using (conversation_id in (select private.my_conversations()));
-- the services of a project are only for its own people to give away
create policy "of an own project" on public.ai_room_connection_grants for insert to authenticated
  with check (conversation_id in (select private.my_ai_rooms('project')) and granted_by = (select private.uid())
    and connection_id in (select c.id from public.ai_project_connections c));
create policy "of an own project, to change" on public.ai_room_connection_grants for update to authenticated
  using (conversation_id in (select private.my_ai_rooms('project')))
  with check (conversation_id in (select private.my_ai_rooms('project')) and granted_by = (select private.uid())
    and connection_id in (select c.id from public.ai_project_connections c));
create policy "who may change the room's project" on public.ai_room_connection_grants for delete to authenticated
  using (conversation_id in (select private.my_ai_rooms('project')));

alter table public.ai_agents enable row level security;
grant select, insert, update, delete on public.ai_agents to authenticated;
create policy "the project's members" on public.ai_agents for select to authenticated
  using (project_id in (select private.my_projects('{owner,admin,member}')));
create policy "its admins, with what is theirs" on public.ai_agents for insert to authenticated
  with check (project_id in (select private.my_projects('{owner,admin}')) and installed_by = (select private.uid())
    and (instance_id is null or exists (select from public.ai_user_agent_instances i
      where i.id = ai_agents.instance_id and i.template_id = ai_agents.template_id)));
create policy "its admins, to change" on public.ai_agents for update to authenticated
  using (project_id in (select private.my_projects('{owner,admin}')))
  with check (project_id in (select private.my_projects('{owner,admin}')) and installed_by = (select private.uid())
    and (instance_id is null or exists (select from public.ai_user_agent_instances i
      where i.id = ai_agents.instance_id and i.template_id = ai_agents.template_id)));
create policy "its admins, to remove" on public.ai_agents for delete to authenticated
  using (project_id in (select private.my_projects('{owner,admin}')));

-- What happens by itself.

create trigger touch before update on public.ai_projects for each row execute function private.touch();
create trigger touch before insert or update on public.ai_room_connection_grants
  for each row execute function private.touch();
create trigger agent_taken before insert on public.ai_agents for each row execute function private.agent_taken();

create function private.project_made() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into public.ai_project_members values (new.id, new.owner_id, 'owner');
  return null;
end $$;
create trigger project_made after insert on public.ai_projects for each row execute function private.project_made();

/* A room has one project at a time, and leaves its services behind with it. */
create function private.room_joined_project() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from public.ai_project_rooms where conversation_id = new.conversation_id and project_id <> new.project_id;
  delete from public.ai_room_connection_grants g using public.ai_project_connections c
    where g.conversation_id = new.conversation_id and c.id = g.connection_id and c.project_id <> new.project_id;
  return null;
end $$;
create trigger room_joined_project after insert or update of project_id on public.ai_project_rooms
  for each row execute function private.room_joined_project();

create function private.room_left_project() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from public.ai_room_connection_grants g using public.ai_project_connections c
    where g.conversation_id = old.conversation_id and c.id = g.connection_id and c.project_id = old.project_id;
  return null;
end $$;
create trigger room_left_project after delete on public.ai_project_rooms
  for each row execute function private.room_left_project();

create function private.connection_granted() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if not exists (select from public.ai_project_connections c join public.ai_project_rooms r using (project_id)
    where c.id = new.connection_id and c.status <> 'revoked' and r.conversation_id = new.conversation_id) then
    perform private.refuse('Этот сервис не подключён к проекту комнаты.');
  end if;
  return new;
end $$;
create trigger connection_granted before insert or update of conversation_id, connection_id
  on public.ai_room_connection_grants
  for each row execute function private.connection_granted();

alter publication supabase_realtime add table public.ai_project_rooms;
