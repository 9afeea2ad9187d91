-- A run that has done its work counts as done where the room tells of its day.
create or replace function private.ai_task_moved() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into public.ai_brain_task_events (actor_id, conversation_id, task_id, status)
    values (new.owner_id, new.conversation_id, new.id, new.status);
  update public.ai_room_workflow_runs set
      status = case
        when new.status = 'queued' then 'pending'
        when new.status in ('waiting_input', 'waiting_approval', 'paused', 'uncertain') then 'waiting'
        when new.status in ('completed', 'partial') then 'completed'
        when private.is_over(new.status) then 'failed'
        else 'running' end,
      current_step_key = case when new.status in ('planning', 'running', 'verifying', 'waiting_external', 'waiting_retry')
        then 'executing' end,
      started_at = case when new.status <> 'queued' then coalesce(started_at, now()) end,
      finished_at = case when private.is_over(new.status) then now() end,
      safe_result = safe_result || case new.status when 'completed' then '{"processedItemCount": 1}' else '{}' end::jsonb
    where id = new.run_id;
  return null;
end $$;
