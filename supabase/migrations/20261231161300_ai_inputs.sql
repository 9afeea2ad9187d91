-- What a paused task was given goes after a day: whoever goes on with it hands it over again, as far as a page can.
create function private.forget_ai_inputs() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update private.ai_files f set stored = false from private.ai_tasks t
    where t.id = f.task_id and f.role = 'input' and f.stored and t.status = 'paused'
      and t.updated_at < now() - interval '1 day'
      and (select count(*) filter (where kind = 'image') <= 4 and count(*) filter (where kind = 'document') <= 4
        and count(*) filter (where kind = 'audio') = 0
        from private.ai_files other where other.task_id = t.id and other.role = 'input');
  return null;
end $$;
create trigger forget_ai_inputs after update on private.chores
  for each row execute function private.forget_ai_inputs();
