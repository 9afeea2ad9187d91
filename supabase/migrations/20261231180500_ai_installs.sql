-- The market tells how many people have an agent at work, its author aside.
create function private.agent_installs_changed() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  -- one after another, and in one order: each counts what the others have written
  perform from public.ai_agent_listings where agent_template_id in (select template_id from changed)
    order by agent_template_id for no key update;
  update public.ai_agent_listings l set installs_count = (
    select count(distinct i.installed_by) from (
      select installed_by from public.ai_room_agent_installations where template_id = l.agent_template_id
      union all select installed_by from public.ai_agents where template_id = l.agent_template_id) i
    where i.installed_by is distinct from l.creator_id)
  where l.agent_template_id in (select template_id from changed);
  return null;
end $$;

create trigger installs_added after insert on public.ai_room_agent_installations referencing new table as changed
  for each statement execute function private.agent_installs_changed();
create trigger installs_removed after delete on public.ai_room_agent_installations referencing old table as changed
  for each statement execute function private.agent_installs_changed();
create trigger installs_added after insert on public.ai_agents referencing new table as changed
  for each statement execute function private.agent_installs_changed();
create trigger installs_removed after delete on public.ai_agents referencing old table as changed
  for each statement execute function private.agent_installs_changed();

update public.ai_agent_listings l set installs_count = (
  select count(distinct i.installed_by) from (
    select installed_by from public.ai_room_agent_installations where template_id = l.agent_template_id
    union all select installed_by from public.ai_agents where template_id = l.agent_template_id) i
  where i.installed_by is distinct from l.creator_id);
