/* A new code ends the one before it. Whoever was let in already still has to fetch their way in. */
create or replace function public.create_device_link() returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
  link private.device_links;
begin
  perform private.close_link(id) from private.device_links
    where owner_id = me and purpose = 'link' and state in ('waiting', 'claimed');
  insert into private.device_links (owner_id, code) values (me, upper(right(gen_random_uuid()::text, 12)))
    returning * into link;
  return private.link_offer(link);
end $$;

/* After a new password: only the session that set it goes on, until its page has signed in again. The other computers
   are in no list and get no keys any more; they keep what they have, and are listed anew once they know the password. */
create or replace function private.keep_only_session(account uuid, kept uuid) returns void
language sql set search_path = '' as $$
  delete from auth.one_time_tokens where user_id = account;
  delete from auth.sessions where user_id = account and id <> kept;
  delete from public.devices where user_id = account and signed_out_at is null and session_id is distinct from kept
$$;
