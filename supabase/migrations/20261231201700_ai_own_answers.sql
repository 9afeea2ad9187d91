-- The numbers of tasks at work are known to the whole room: nobody else may say what came of them, nor beforehand.
create or replace function private.brain_delivered() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  source text := coalesce(new.source_ai_brain_task_id, new.source_ai_brain_operation_id, new.source_ai_video_job_id);
begin
  if exists (select from private.ai_tasks t where t.conversation_id = new.conversation_id
      and case when new.source_ai_brain_task_id is null
        then exists (select from private.ai_operations o where o.task_id = t.id and o.id::text = source)
        else t.id::text = source end
      and (t.run_id is null and t.owner_id <> new.sender_id
        or new.source_ai_brain_task_id is not null and not private.is_over(t.status))) then
    perform private.refuse('Этот результат ещё не готов или принадлежит другому участнику.');
  end if;
  insert into private.ai_deliveries values (new.conversation_id, source, new.id) on conflict do nothing;
  if not found then
    raise exception using errcode = '23505', message = 'Этот результат уже в чате.', hint = 'for_people';
  end if;
  return null;
end $$;

-- A message that claimed two results would keep the second from ever being posted.
alter table public.messages add constraint messages_one_source
  check (num_nonnulls(source_ai_brain_task_id, source_ai_brain_operation_id, source_ai_video_job_id) <= 1) not valid;
