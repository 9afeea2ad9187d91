-- What bots hear, how often it is repeated to them, and what is swept away.

-- nothing until all of a file has arrived
alter table cloud.files alter column byte_size drop not null;

create index bots_webhooks on cloud.bots (id) where webhook_url is not null;

/* A bot's program has heard everything up to this one. */
create function cloud.confirm_updates(bot uuid, up_to bigint) returns void
language sql as $$
  with heard as (delete from cloud.updates where bot_id = bot and id <= up_to returning id)
  update cloud.bots set last_delivery_at = now(), last_error = null where id = bot and exists (select from heard)
$$;

/* Programs come to hear in order, so whatever is first holds up the rest until it arrives or is a day old. */
create function cloud.postpone_updates(bot uuid, failed int, error jsonb) returns void
language sql as $$
  with given_up as (
    delete from cloud.updates where bot_id = bot and created_at < now() - interval '1 day'
  ), first as (
    update cloud.updates set attempts = failed,
      next_attempt_at = now() + least(interval '15 seconds' * 2 ^ least(failed - 1, 10), interval '1 hour')
    where bot_id = bot and id = (
      select min(id) from cloud.updates where bot_id = bot and created_at >= now() - interval '1 day')
  )
  update cloud.bots set last_error = error where id = bot
$$;

/* Bots whose program should hear something now. */
create function cloud.due_webhooks() returns setof uuid
language sql stable as $$
  select b.id from cloud.bots b cross join lateral (
    select next_attempt_at from cloud.updates where bot_id = b.id order by id limit 1) first
  where b.webhook_url is not null and b.status = 'active' and first.next_attempt_at <= now()
  limit 100
$$;

/* Every hour. Answers with the files that nobody uses any more, or never did: some were picked and never sent. */
create function cloud.sweep() returns setof text
language sql as $$
  delete from cloud.idempotency where created_at < now() - interval '1 day';
  delete from cloud.callbacks where created_at < now() - interval '1 day';
  -- of a bot whose program never asks
  delete from cloud.updates where created_at < now() - interval '30 days';
  delete from cloud.files where id in (
    select id from cloud.files f where created_at < now() - interval '1 day'
      and not exists (select from cloud.file_uses u where u.file_id = f.id)
      and not exists (select from cloud.bots b where b.avatar_file_id = f.id)
      and not exists (select from cloud.chats c where c.avatar_file_id = f.id)
    limit 1000)
  returning owner_id || '/' || id
$$;

revoke execute on all functions in schema cloud from public, anon, authenticated;
