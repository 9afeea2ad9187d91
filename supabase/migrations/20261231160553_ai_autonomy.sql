-- A room's pages read everything anew at each change: a level that stays as it is writes nothing.
create or replace function private.set_room_autonomy(room uuid, level text) returns void
language sql set search_path = '' as $$
  insert into public.ai_room_brains as brain (conversation_id, autonomy_level) values (room, level)
    on conflict (conversation_id) do update set autonomy_level = excluded.autonomy_level
    where brain.autonomy_level <> excluded.autonomy_level;
  update public.ai_project_rooms set autonomy_level = level where conversation_id = room and autonomy_level <> level;
  update public.ai_room_agent_installations set autonomy_level = level
    where conversation_id = room and autonomy_level <> level;
  update public.ai_room_connection_grants g set permission_mode = mode
    from (select case level when 'advice' then 'read_only' when 'autonomous' then 'auto' else 'approval' end as mode) wanted
    where g.conversation_id = room and g.permission_mode <> mode
$$;
