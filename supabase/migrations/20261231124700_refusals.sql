-- Sentences that people read as they stand carry the hint `for_people`: pages show no other text of the database.

create or replace function private.refuse(reason text) returns void
language plpgsql set search_path = '' as $$
begin
  raise exception using errcode = '42501', message = reason, hint = 'for_people';
end $$;

create or replace function private.require_user() returns uuid
language plpgsql stable security definer set search_path = '' as $$
declare
  me uuid := private.uid();
begin
  if me is null then
    perform private.refuse('Сессия завершена. Войдите заново.');
  end if;
  return me;
end $$;

-- the same for every sentence in the functions that are there already
do $$
declare
  sentence text := 'raise exception (''[^''%]+'');';
  definition text;
begin
  for definition in
    select pg_get_functiondef(oid) from pg_proc
    where pronamespace in ('public'::regnamespace, 'private'::regnamespace) and prosrc ~ sentence
  loop
    execute regexp_replace(definition, sentence, 'raise exception \1 using hint = ''for_people'';', 'g');
  end loop;
end $$;
