-- Where messages go by themselves, nothing that came out of them stays.

create or replace function private.forget_ai_tasks() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from private.ai_tasks t using public.conversations c
    where c.id = t.conversation_id and private.is_over(t.status)
      and t.updated_at < now() - coalesce(make_interval(mins => c.retention_minutes), interval '30 days');
  -- one that waits for a person goes on from its goal and plan, without the files that it was given
  with forgetful as (
    update private.ai_tasks t set log = null from public.conversations c
      where c.id = t.conversation_id and t.due_at is null and t.log is not null
        and t.updated_at < now() - make_interval(mins => c.retention_minutes)
      returning t.id)
  delete from private.ai_files f using forgetful t where f.task_id = t.id and f.role = 'input';
  -- what was remembered before goes with the messages of that time; since then, nothing is
  delete from public.ai_agent_memory_scopes m using public.conversations c
    where c.id = m.conversation_id and m.source_type = 'brain'
      and c.retention_changed_at + make_interval(mins => c.retention_minutes) <= now();
  delete from private.ai_files f using private.ai_tasks t
    where t.id = f.task_id and f.role = 'input' and private.is_over(t.status) and t.updated_at < now() - interval '1 day';
  delete from private.ai_commands where at < now() - interval '30 days';
  delete from public.ai_brain_task_events where created_at < now() - interval '1 day';
  return null;
end $$;
