-- How much is unread, for people with many busy channels: every open page asks again and again.

/* `sent`: how many messages there ever were; `seen`: how many there had been when somebody last read. */
alter table cloud.chats add column sent bigint not null default 0;
alter table cloud.members add column seen bigint not null default 0;

/* Times rise within a chat, in the order of commits: whoever pages by them misses nothing. */
create or replace function cloud.place_message() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update cloud.chats set updated_at = greatest(clock_timestamp(), updated_at + interval '1 microsecond'), sent = sent + 1
    where id = new.chat_id returning updated_at into new.created_at;
  return new;
end $$;

/* A few are counted one by one, since some may have been deleted; of many, the difference says enough. */
create function cloud.unread(chat cloud.chats, member cloud.members) returns bigint
language sql stable as $$
  select case when chat.sent - member.seen <= 100 then
    (select count(*) from cloud.messages m where m.chat_id = chat.id and m.created_at > member.read_at)
    else least(chat.sent - member.seen, 1000) end
$$;

create function cloud.mark_read(chat uuid, reader uuid) returns void
language sql as $$
  update cloud.members m set read_at = c.updated_at, seen = c.sent from cloud.chats c
  where c.id = chat and m.chat_id = chat and m.actor_kind = 'user' and m.actor_id = reader
$$;

revoke execute on all functions in schema cloud from public, anon, authenticated;
