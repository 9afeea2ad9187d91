-- Everybody in a call reads all of its signals again and again: nobody may leave so many there that the others stand still.
alter table public.audio_call_signals
  drop constraint audio_call_signals_payload_check,
  add constraint audio_call_signals_payload_check
    check (octet_length(payload::text) <= case kind when 'ice' then 2048 else 32768 end);

/* Only the newest descriptions and ways still serve anybody. */
create function private.keep_newest_signals() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  with passed as materialized (
    select call_id, sender_id, (select id from public.audio_call_signals s
      where s.call_id = mine.call_id and s.sender_id = mine.sender_id order by id desc offset 500 limit 1) as last
    from (select distinct call_id, sender_id from added) mine)
  delete from public.audio_call_signals s using passed
    where s.call_id = passed.call_id and s.sender_id = passed.sender_id and s.id <= passed.last;
  return null;
end $$;
create trigger keep_newest_signals after insert on public.audio_call_signals referencing new table as added
  for each statement execute function private.keep_newest_signals();
