-- What members of a chat could do to each other.

-- The sender's page says when it changed the words; one that keeps silent about it gets the time of the change.
create function private.message_edited() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.edited_at := clock_timestamp();
  return new;
end $$;
create trigger message_edited before update of ciphertext, nonce, aad on public.messages for each row
  when ((old.ciphertext, old.nonce, old.aad) is distinct from (new.ciphertext, new.nonce, new.aad)
    and (new.edited_at is null or new.edited_at = old.edited_at))
  execute function private.message_edited();

/* A good copy stays: another member could otherwise destroy it, and each start of a page would write them all anew.
   But in a group (only there is somebody `owner`) the owner's word counts more: whoever is first with a false copy
   would lock a newcomer out. */
create or replace function public.store_conversation_device_key(
  target_conversation_id uuid, target_recipient_device_id uuid, target_sender_device_id uuid,
  target_ephemeral_public_key text, target_key_ciphertext text, target_nonce text, target_aad text,
  target_encryption_version integer) returns void
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.require_member(target_conversation_id);
  recipient_key text;
begin
  select d.public_key into recipient_key
    from public.devices d join public.conversation_members m on m.user_id = d.user_id
    where d.id = target_recipient_device_id and d.signed_out_at is null
      and m.conversation_id = target_conversation_id and m.left_at is null;
  if recipient_key is null or not exists (select from public.devices d
    where d.id = target_sender_device_id and d.user_id = me and d.signed_out_at is null) then
    perform private.refuse('Ключ можно передать только между устройствами участников чата');
  end if;
  insert into public.conversation_device_keys as copy values (
      target_conversation_id, target_recipient_device_id, target_sender_device_id, target_ephemeral_public_key,
      target_key_ciphertext, target_nonce, target_aad, target_encryption_version, recipient_key)
    on conflict (conversation_id, recipient_device_id) do update set
      sender_device_id = excluded.sender_device_id, ephemeral_public_key = excluded.ephemeral_public_key,
      key_ciphertext = excluded.key_ciphertext, nonce = excluded.nonce, aad = excluded.aad,
      encryption_version = excluded.encryption_version, recipient_public_key = excluded.recipient_public_key
    where copy.recipient_public_key <> excluded.recipient_public_key
      or exists (select from public.conversation_key_requests r
        where r.conversation_id = copy.conversation_id and r.recipient_device_id = copy.recipient_device_id)
      or private.my_role(copy.conversation_id) = 'owner' and not exists (select from public.devices d
        where d.id = copy.sender_device_id and d.user_id = me);
  delete from public.conversation_key_requests
    where conversation_id = target_conversation_id and recipient_device_id = target_recipient_device_id;
end $$;

/* All that a page has to wrap at its start; for a group's owner also what others were first with. */
create or replace function public.missing_key_copies()
returns table (conversation_id uuid, recipient_device_id uuid, public_key text)
language plpgsql stable security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
begin
  return query
    select mine.conversation_id, d.id, d.public_key
    from public.conversation_members mine
    join public.conversation_members m on m.conversation_id = mine.conversation_id and m.left_at is null
    join public.devices d on d.user_id = m.user_id and d.signed_out_at is null
    left join public.conversation_device_keys k
      on k.conversation_id = mine.conversation_id and k.recipient_device_id = d.id
    left join public.conversation_key_requests r
      on r.conversation_id = mine.conversation_id and r.recipient_device_id = d.id
    left join public.devices sender on sender.id = k.sender_device_id
    where mine.user_id = me and mine.left_at is null
      and (r.requested_at is not null or k.recipient_public_key is distinct from d.public_key
        or mine.role = 'owner' and coalesce(sender.user_id not in (me, d.user_id), true));
end $$;
