/* Whether there is a task that nobody works on yet. */
create function private.ai_work_waits() returns boolean
language sql stable set search_path = '' as $$
  select exists (select from private.ai_tasks where due_at <= now() and (leased_until is null or leased_until < now()))
$$;
