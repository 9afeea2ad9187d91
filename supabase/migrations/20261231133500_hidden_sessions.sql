-- The account service itself doesn't know which sessions have ended: through one of them it would still end others, or
-- set a password. One that belongs to a listed computer stays, so that its page can learn of its end and forget its
-- keys; nobody waits for the others.
create function private.session_ended() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from auth.sessions s where s.id = new.session_id
    and not exists (select from public.devices d where d.session_id = s.id);
  return null;
end $$;
create trigger session_ended after insert on private.ended_sessions
  for each row execute function private.session_ended();
