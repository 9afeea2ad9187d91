/* The owner may have written the new computer's row already; without a sign of life it would get every later key. An
   approved request holds the way in, which must close with it. */
create or replace function private.close_link(link uuid) returns void
language plpgsql set search_path = '' as $$
declare
  closed private.device_links;
begin
  update private.device_links set state = 'cancelled', payload = null
    where id = link and state in ('waiting', 'claimed', 'approved') returning * into closed;
  perform private.sign_out_device(d.id) from public.devices d
    where d.id = closed.device_id and d.user_id = closed.owner_id and d.session_id is null;
  delete from auth.one_time_tokens where user_id = closed.owner_id and closed.device_id is not null;
end $$;
