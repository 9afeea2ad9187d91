-- Where messages go by themselves, a task that waits for somebody ends with the message it came from, and keeps no word.

create or replace function private.forget_ai_tasks() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from private.ai_tasks t using public.conversations c
    where c.id = t.conversation_id and private.is_over(t.status)
      and t.updated_at < now() - coalesce(make_interval(mins => c.retention_minutes), interval '30 days');
  -- without a card, the service says why
  with ended as (
    update private.ai_tasks t set status = 'failed', card = null, revision = revision + 1 from public.conversations c
      where c.id = t.conversation_id and t.due_at is null and not private.is_over(t.status)
        and greatest(t.created_at, c.retention_changed_at) + make_interval(mins => c.retention_minutes) <= now()
      returning t.id),
  given as (delete from private.ai_files f using ended t where f.task_id = t.id and f.role = 'input')
  update private.ai_operations o set result = null from ended t where o.task_id = t.id;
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

-- those that had lost their words and kept their goal
update private.ai_tasks set status = 'failed', card = null, revision = revision + 1
  where due_at is null and log is null and not private.is_over(status);

-- Names of files and captions of pictures come out of encrypted chats like everything else: from now on they are sealed.
update private.ai_files set name = null where name is not null;
