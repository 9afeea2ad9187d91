/* What somebody has looked through and may now have done outside, once: a command, a commit, a form, a sign-in. */
create table private.ai_errands (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references public.profiles on delete cascade,
  kind text not null,
  content text not null,
  -- "begun" and never "done": nobody knows what came of it
  state text not null default 'ready' check (state in ('ready', 'begun', 'done')),
  result text,
  at timestamptz not null default now()
);
create index ai_errands_user on private.ai_errands (user_id);
create index ai_errands_age on private.ai_errands (at);

create function private.forget_ai_errands() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from private.ai_errands where at < now() - interval '1 day';
  return null;
end $$;
create trigger forget_ai_errands after update on private.chores
  for each row execute function private.forget_ai_errands();
