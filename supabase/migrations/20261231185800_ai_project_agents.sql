-- What somebody adds to a project works in the project's rooms.

/* Who works in a room: the agents that were added to it, and those of its project. Read anew each time, so that one that
   is removed or paused, or whose project the room has left, stops at once. The room's own bounds for an agent count
   before the project's; and nobody brings agents into a room by way of a project who could not add them there. */
create view private.room_agents as
  select conversation_id, template_id, instance_id, autonomy_level, permission_ceiling, null::uuid as project_id
    from public.ai_room_agent_installations
  union all
  select r.conversation_id, a.template_id, a.instance_id, a.autonomy_level, a.permission_ceiling, a.project_id
    from public.ai_project_rooms r join public.ai_agents a using (project_id)
    where a.status = 'active' and private.manages_agents(a.installed_by, r.conversation_id)
      and not exists (select from public.ai_room_agent_installations own
        where own.conversation_id = r.conversation_id and own.template_id = a.template_id);

/* For its members; most of them don't see the project. */
create function public.ai_room_agents(target_conversation_id uuid) returns table (template_id text, is_of_project boolean)
language sql stable security definer set search_path = '' as $$
  select a.template_id, a.project_id is not null from private.room_agents a
  where a.conversation_id = target_conversation_id and a.conversation_id in (select private.my_conversations())
$$;
grant execute on function public.ai_room_agents(uuid) to authenticated;

-- Whoever has left a room no longer instructs its agents: those that they brought stay as they were then.

create table private.ai_left_agents (
  conversation_id uuid,
  template_id text,
  taken jsonb not null,
  primary key (conversation_id, template_id),
  foreign key (conversation_id, template_id) references public.ai_room_agent_installations on update cascade on delete cascade
);

create function private.agents_stay_as_left() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into private.ai_left_agents
    select a.conversation_id, a.template_id, to_jsonb(own)
    from public.ai_room_agent_installations a join public.ai_user_agent_instances own on own.id = a.instance_id
    where a.conversation_id = new.conversation_id and own.profile_id = new.user_id
    on conflict (conversation_id, template_id) do update set taken = excluded.taken;
  update public.ai_room_agent_installations a set instance_id = null from public.ai_user_agent_instances own
    where own.id = a.instance_id and a.conversation_id = new.conversation_id and own.profile_id = new.user_id;
  return null;
end $$;
create trigger agents_stay_as_left after update of left_at on public.conversation_members for each row
  when (old.left_at is null and new.left_at is not null) execute function private.agents_stay_as_left();

/* An agent with the changes and bounds of whoever brought it. */
create function private.agent_as_taken(room uuid, agent text, instance uuid) returns setof public.ai_user_agent_instances
language sql stable set search_path = '' as $$
  select * from public.ai_user_agent_instances where id = instance
  union all
  select own.* from private.ai_left_agents l, jsonb_populate_record(null::public.ai_user_agent_instances, l.taken) own
    where instance is null and l.conversation_id = room and l.template_id = agent
$$;

/* Whether an agent of this room may use a tool: "free", "asked" when a person has to agree each time, or "refused".
   The strictest word counts: the room's, the agent's bounds, the service's grant, the tool's own danger. The Brain
   itself has no bounds but the room's. */
create or replace function private.tool_right(room uuid, agent text, tool text, connection uuid default null) returns text
language sql stable set search_path = '' as $$
  with wanted as (select *, operation in ('write', 'external_action') as marks from private.ai_tools where key = tool),
  installed as (
    select i.autonomy_level, i.permission_ceiling as in_room, own.permission_ceiling as own,
      -- what its author has changed since somebody took it over is nobody's usual
      case when t.owner_id is null or t.owner_id = own.profile_id or t.updated_at <= own.updated_at
        then t.permission_defaults end as usual
    from private.room_agents i join public.ai_agent_templates t on t.id = i.template_id
    left join lateral private.agent_as_taken(room, agent, i.instance_id) own on true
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

-- Whoever has an agent could have turned it into another: somebody's draft, or one that costs something.
create trigger agent_turned before update on public.ai_user_agent_instances for each row
  when (old.template_id <> new.template_id) execute function private.agent_taken();
create trigger agent_turned before update on public.ai_agents for each row
  when (old.template_id <> new.template_id) execute function private.agent_taken();
create trigger agent_turned before update on public.ai_room_agent_installations for each row
  when (old.template_id <> new.template_id) execute function private.agent_taken();
