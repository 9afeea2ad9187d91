-- What one person could otherwise make everybody else wait for.

/* Cut before it is tidied: to put a million accents in order takes minutes. */
create or replace function private.clean_name(name text) returns text
language sql immutable set search_path = '' as $$
  select btrim(regexp_replace(normalize(left(coalesce(name, ''), 1000)),
    '[\s\u00a0\u1680\u2000-\u200a\u2028\u2029\u202f\u205f\u3000\ufeff]+', ' ', 'g'))
$$;

/* Everybody in a shared chat wraps its key for each of them. */
create function private.devices_counted() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if exists (select from public.devices where signed_out_at is null and user_id in (select user_id from added)
    group by user_id having count(*) > 200) then
    raise exception 'Слишком много компьютеров. Отключите лишние в настройках.' using hint = 'for_people';
  end if;
  return null;
end $$;
create trigger devices_counted after insert on public.devices referencing new table as added
  for each statement execute function private.devices_counted();
