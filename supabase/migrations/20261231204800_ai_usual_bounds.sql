-- An agent's author could have lifted the bounds that others had set for it, by making them the usual ones.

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
