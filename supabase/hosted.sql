-- What a hosted project needs besides the migrations; run once, by hand. On one machine the service does all of it.
-- First put the project's address and its service key into the vault, as `project_url` and `service_key`.

create extension if not exists pg_cron;
create extension if not exists pg_net;

-- sealed files and photos: reached only by signed addresses, which don't bind the size; no part is larger than a photo
insert into storage.buckets (id, name, public, file_size_limit) values ('media', 'media', false, 6291456)
  on conflict (id) do update set public = excluded.public, file_size_limit = excluded.file_size_limit;

-- The account service lets a session of less than a day set a new password, also when its computer was removed.
create function private.young_session_ended() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from auth.sessions where id = new.session_id and created_at > now() - interval '1 day';
  return null;
end $$;
create trigger young_session_ended after insert on private.ended_sessions
  for each row execute function private.young_session_ended();

create function private.run_function(name text) returns void
language sql set search_path = '' as $$
  select net.http_post(
    url := (select decrypted_secret from vault.decrypted_secrets where name = 'project_url') || '/functions/v1/' || $1,
    headers := jsonb_build_object('Authorization',
      'Bearer ' || (select decrypted_secret from vault.decrypted_secrets where name = 'service_key')))
$$;
revoke execute on function private.run_function(text) from public, anon, authenticated;

select cron.schedule('housekeeping', '15 seconds', 'select private.housekeeping()');
select cron.schedule('media-sweep', '17 * * * *', $$select private.run_function('media-sweep')$$);
select cron.schedule('cloud-webhooks', '15 seconds',
  $$select private.run_function('cloud-webhooks') where exists (select cloud.due_webhooks())$$);
select cron.schedule('ai-schedules', '15 seconds', 'select private.start_due_runs()');
select cron.schedule('ai-brain', '15 seconds', $$select private.run_function('ai-brain') where private.ai_work_waits()$$);
select cron.schedule('ai-models', '5 * * * *', $$select private.run_function('ai-models')$$);
