-- Two people may each have made a key for the chat between them. The first copy that is stored decides, so only whoever
-- was asked last may store it: a copy that was on its way for longer than the promise lasts comes too late.

alter table public.conversations add column key_promised_to uuid;

create function private.promise_key() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.key_promised_to := auth.uid();
  return new;
end $$;
create trigger promise_key before insert or update of key_promised_at on public.conversations
  for each row execute function private.promise_key();

create function private.first_key_copy() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  maker uuid;
begin
  if not exists (select from public.conversation_device_keys where conversation_id = new.conversation_id) then
    -- nobody else can be asked while this copy is being stored
    select key_promised_to into maker from public.conversations
      where id = new.conversation_id and kind = 'direct' for share;
    if maker <> auth.uid() then
      perform private.refuse('Ключ этого чата создаёт собеседник');
    end if;
  end if;
  return new;
end $$;
create trigger first_key_copy before insert on public.conversation_device_keys
  for each row execute function private.first_key_copy();
