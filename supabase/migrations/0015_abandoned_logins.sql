-- A registration whose first answer was lost leaves an account that no page knows the session of. Only a backup of
-- the keys makes a login somebody's: until then it goes to whoever registers with it next.

create function private.is_abandoned(account uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select p.profile_name_required and private.is_temporary(account)
    and not exists (select from public.profile_key_backups where user_id = account)
  from public.profiles p where p.id = account
$$;

create or replace function public.is_handle_available(requested_handle text) returns boolean
language sql stable security definer set search_path = '' as $$
  select private.is_handle(requested_handle)
    and not exists (select from public.profiles where handle = requested_handle and not private.is_abandoned(id))
$$;

create function private.free_abandoned_login() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from auth.users using public.profiles p
    where p.id = users.id and p.handle = new.raw_user_meta_data ->> 'handle' and private.is_abandoned(p.id);
  return new;
end $$;
create trigger free_abandoned_login before insert on auth.users
  for each row execute function private.free_abandoned_login();
