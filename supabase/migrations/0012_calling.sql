-- Calls: who rings, who has answered, and what the history says of it afterwards.
-- Pages know five words in these refusals and say them in the user's language.

create function private.refuse_call(word text) returns void
language plpgsql set search_path = '' as $$
begin
  raise exception '%', word;
end $$;

create function private.is_in_call(person uuid) returns boolean
language sql stable set search_path = '' as $$
  select exists (select from public.audio_call_participants p join public.audio_calls c on c.id = p.call_id
    where p.user_id = person and p.status in ('invited', 'joined') and c.status in ('ringing', 'active'))
$$;

/* Nobody waits that long and then refuses: the page gave up for an absent person. */
create function private.rang_out(call public.audio_calls) returns boolean
language sql volatile set search_path = '' as $$
  select call.created_at <= clock_timestamp() - interval '45 seconds'
$$;

/* Ends the call unless two talk, or one waits for somebody who is still being rung. A finished row never changes
   again: each change could raise the notice of a missed call anew. */
create function private.settle_call(target uuid) returns void
language plpgsql set search_path = '' as $$
declare
  joined integer;
  rung integer;
  declined integer;
begin
  select count(*) filter (where status = 'joined'), count(*) filter (where status = 'invited'),
      count(*) filter (where status = 'declined') into joined, rung, declined
    from public.audio_call_participants where call_id = target;
  if joined > 1 or joined = 1 and rung > 0 then
    return;
  end if;
  update public.audio_call_participants set status = case status when 'invited' then 'missed' else 'left' end,
      left_at = clock_timestamp()
    where call_id = target and status in ('invited', 'joined');
  update public.audio_calls c set ended_at = clock_timestamp(), status = case
      when answered_at is not null then 'ended'
      when private.rang_out(c) then 'missed'
      when joined = 1 and declined > 0 then 'declined'
      else 'ended' end
    where id = target and status in ('ringing', 'active');
end $$;

create function private.leave_call(target uuid, person uuid) returns void
language plpgsql set search_path = '' as $$
begin
  perform from public.audio_calls where id = target for update;
  update public.audio_call_participants p set left_at = clock_timestamp(), status = case
      when p.status = 'joined' then 'left' when private.rang_out(c) then 'missed' else 'declined' end
    from public.audio_calls c
    where c.id = p.call_id and p.call_id = target and p.user_id = person and p.status in ('invited', 'joined');
  if found then
    perform private.settle_call(target);
  end if;
end $$;

/* A page that crashed must not keep its user from calling. */
create function private.leave_other_calls(person uuid, kept uuid) returns void
language plpgsql set search_path = '' as $$
begin
  perform private.leave_call(c.id, person)
    from public.audio_calls c join public.audio_call_participants p on p.call_id = c.id
    where p.user_id = person and p.status = 'joined' and c.status in ('ringing', 'active') and c.id is distinct from kept;
end $$;

create function private.start_call(conversation uuid, media text) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.require_member(conversation);
  chat public.conversations;
  others uuid[];
  free uuid[];
  call public.audio_calls;
begin
  select * into chat from public.conversations where id = conversation for update;
  others := array(select user_id from public.conversation_members
    where conversation_id = conversation and left_at is null and user_id <> me);
  perform private.leave_other_calls(me, null);
  free := array(select other from unnest(others) other where not private.is_in_call(other));
  if chat.kind = 'direct' and cardinality(free) < cardinality(others) then
    perform private.refuse_call('USER_BUSY');
  elsif cardinality(others) > 7 then
    perform private.refuse_call('GROUP_CALL_TOO_LARGE');
  elsif cardinality(free) = 0 then
    perform private.refuse_call('NO_AVAILABLE_PARTICIPANTS');
  end if;
  insert into public.audio_calls (conversation_id, caller_id, callee_id, media_kind, status)
    values (conversation, me, case chat.kind when 'direct' then free[1] end, media, 'ringing') returning * into call;
  insert into public.audio_call_participants (call_id, user_id, status, joined_at)
    select call.id, me, 'joined', call.created_at union all select call.id, other, 'invited', null from unnest(free) other;
  return to_jsonb(call);
end $$;

create function public.start_audio_call(target_conversation_id uuid) returns jsonb
language sql security definer set search_path = '' as $$ select private.start_call(target_conversation_id, 'audio') $$;

create function public.start_video_call(target_conversation_id uuid) returns jsonb
language sql security definer set search_path = '' as $$ select private.start_call(target_conversation_id, 'video') $$;

/* Locks the call; refuses who was never in it. */
create function private.own_call(target uuid, out call public.audio_calls, out status text)
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
begin
  select * into call from public.audio_calls c where c.id = target for update;
  select p.status into own_call.status from public.audio_call_participants p where p.call_id = target and p.user_id = me;
  if own_call.status is null then
    perform private.refuse_call('CALL_NOT_FOUND');
  end if;
end $$;

create function private.call_answer(target uuid) returns jsonb
language sql stable set search_path = '' as $$ select to_jsonb(c) from public.audio_calls c where c.id = target $$;

create function public.answer_audio_call(target_call_id uuid, accept_call boolean) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
  own record := private.own_call(target_call_id);
  call public.audio_calls := own.call;
begin
  if call.status not in ('ringing', 'active') then
    perform private.refuse_call('CALL_ALREADY_FINISHED');
  elsif own.status = 'joined' then
    raise exception 'Звонок принят на другом устройстве';
  elsif not accept_call then
    perform private.leave_call(call.id, me);
  elsif own.status <> 'invited' then
    perform private.refuse_call('CALL_ALREADY_FINISHED');
  else
    perform private.leave_other_calls(me, call.id);
    update public.audio_call_participants set status = 'joined', joined_at = clock_timestamp()
      where call_id = call.id and user_id = me;
    if call.status = 'ringing' then
      update public.audio_calls set status = 'active', answered_at = clock_timestamp(), last_heartbeat_at = clock_timestamp()
        where id = call.id;
    end if;
  end if;
  return private.call_answer(call.id);
end $$;

create function public.end_audio_call(target_call_id uuid) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
begin
  if not exists (select from public.audio_call_participants where call_id = target_call_id and user_id = me) then
    return null;
  end if;
  perform private.leave_call(target_call_id, me);
  return private.call_answer(target_call_id);
end $$;

create function public.heartbeat_audio_call(target_call_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
  own record := private.own_call(target_call_id);
begin
  if (own.call).status not in ('ringing', 'active') or own.status <> 'joined' then
    perform private.refuse_call('CALL_ALREADY_FINISHED');
  end if;
  insert into private.call_heartbeats values (target_call_id, me)
    on conflict (call_id, user_id) do update set at = excluded.at;
end $$;

create function public.get_open_audio_call() returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
begin
  return (select to_jsonb(c) from public.audio_calls c join public.audio_call_participants p on p.call_id = c.id
    where p.user_id = me and p.status in ('invited', 'joined') and c.status in ('ringing', 'active')
    order by c.created_at desc limit 1);
end $$;

/* How a finished call ended, as one of its people sees it. */
create function private.call_outcome(call public.audio_calls, own public.audio_call_participants) returns text
language sql immutable set search_path = '' as $$
  select case
    when call.status = 'failed' then 'failed'
    when own.user_id = call.caller_id then case
      when call.answered_at is not null then 'completed'
      when call.status = 'declined' then 'declined'
      when call.status = 'missed' then 'unanswered'
      else 'cancelled' end
    when own.joined_at is not null then 'completed'
    when own.status = 'declined' then 'declined'
    else 'missed' end
$$;

/* One more than the page asked for, so that it knows whether there are older ones. The cursor is a plain bound: the
   list of all calls sends the same one to every chat. */
create function public.get_conversation_call_history(
  target_conversation_id uuid, before_created_at timestamptz default null, before_id uuid default null,
  page_size integer default 50) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  me uuid := private.require_member(target_conversation_id);
  chat public.conversations;
  oldest timestamptz;
begin
  select * into chat from public.conversations where id = target_conversation_id;
  oldest := greatest(chat.history_cleared_at, now() - make_interval(mins => chat.retention_minutes), '-infinity');
  return jsonb_build_object('pageSize', page_size, 'clearedAt', chat.history_cleared_at,
    'deletionRevision', (select max(hidden_at) from private.call_history_hidden
      where user_id = me and conversation_id = target_conversation_id),
    'items', (select coalesce(jsonb_agg(item order by created_at desc, id desc), '[]') from (
      select c.id, c.created_at, jsonb_build_object('id', c.id, 'createdAt', c.created_at, 'mediaKind', c.media_kind,
        'direction', case c.caller_id when me then 'outgoing' else 'incoming' end,
        'outcome', private.call_outcome(c, own)) as item
      from public.audio_calls c join public.audio_call_participants own on own.call_id = c.id and own.user_id = me
      where c.conversation_id = target_conversation_id and c.status not in ('ringing', 'active') and c.created_at > oldest
        and (before_created_at is null or c.created_at < before_created_at
          or c.created_at = before_created_at and c.id < before_id)
        and not exists (select from private.call_history_hidden h where h.user_id = me and h.call_id = c.id)
      order by c.created_at desc, c.id desc limit least(greatest(page_size, 1), 100) + 1) page));
end $$;

create function public.delete_conversation_call_history(target_conversation_id uuid, target_call_ids uuid[]) returns void
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.require_member(target_conversation_id);
begin
  if coalesce(cardinality(target_call_ids), 0) not between 1 and 100 then
    raise exception 'За один раз можно удалить от одного до ста звонков.';
  end if;
  insert into private.call_history_hidden (user_id, call_id, conversation_id)
    select me, c.id, c.conversation_id from public.audio_calls c
    where c.conversation_id = target_conversation_id and c.id = any (target_call_ids)
      and exists (select from public.audio_call_participants p where p.call_id = c.id and p.user_id = me)
    on conflict do nothing;
end $$;

/* Pages that closed or crashed never hang up by themselves. */
create function private.end_silent_calls() returns void
language plpgsql set search_path = '' as $$
declare
  silent record;
begin
  for silent in
    select c.id as call, p.user_id as person from public.audio_calls c join public.audio_call_participants p on p.call_id = c.id
    left join private.call_heartbeats beat on beat.call_id = c.id and beat.user_id = p.user_id
    where c.status in ('ringing', 'active') and case
      when p.status = 'invited' or c.status = 'ringing' and p.status = 'joined' then
        c.created_at < now() - interval '60 seconds'
      when p.status = 'joined' then greatest(beat.at, p.joined_at, c.answered_at) < now() - interval '90 seconds' end
  loop
    perform private.leave_call(silent.call, silent.person);
  end loop;
  delete from public.audio_call_signals s using public.audio_calls c
    where c.id = s.call_id and c.ended_at < now() - interval '5 minutes';
end $$;

grant execute on function
  public.start_audio_call(uuid),
  public.start_video_call(uuid),
  public.answer_audio_call(uuid, boolean),
  public.end_audio_call(uuid),
  public.heartbeat_audio_call(uuid),
  public.get_open_audio_call(),
  public.get_conversation_call_history(uuid, timestamptz, uuid, integer),
  public.delete_conversation_call_history(uuid, uuid[])
to authenticated;
