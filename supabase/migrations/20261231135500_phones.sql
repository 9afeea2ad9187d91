-- A number is confirmed by a text that its owner sends: what it must say, only the computer that asked was shown.

create table private.phone_requests (
  -- also of the device link that it may lead to: people compare the end of it on two screens
  id uuid primary key default gen_random_uuid(),
  purpose text not null check (purpose in ('login', 'link')),
  phone text not null,
  code text not null unique,
  secret_hash bytea not null,
  state text not null default 'waiting' check (state in ('waiting', 'verified', 'completed', 'cancelled')),
  expires_at timestamptz not null default now() + interval '10 minutes',
  -- whose number it becomes; nobody's yet when somebody signs in
  owner_id uuid references public.profiles on delete cascade,
  device_id uuid,
  device_name text,
  device_public_key text
);
create index phone_requests_owner on private.phone_requests (owner_id);
create index phone_requests_end on private.phone_requests (expires_at);

-- once a minute, with everything else that is cleaned away
create function private.forget_phone_requests() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from private.phone_requests where expires_at < now() - interval '1 hour';
  return null;
end $$;
create trigger forget_phone_requests after update on private.chores
  for each row execute function private.forget_phone_requests();

/* An account that nobody has entered yet: the answer with the way in may have been lost. */
create function private.awaits_phone_owner(account uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select coalesce(u.encrypted_password, '') = ''
    and coalesce((u.raw_app_meta_data ->> 'ruvo_phone_onboarding_required')::boolean, false)
    and not exists (select from public.devices where user_id = u.id)
  from auth.users u where u.id = account
$$;
