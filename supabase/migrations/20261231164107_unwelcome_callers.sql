-- Anybody can ring anybody, but not without end; and whoever was removed from a chat no longer sees who talks there.

create function private.spare_the_called() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if (select count(*) from public.audio_calls where caller_id = new.caller_id and answered_at is null
      and created_at > clock_timestamp() - interval '1 minute') >= 10 then
    perform private.refuse('Слишком много звонков подряд. Попробуйте через минуту.');
  end if;
  return new;
end $$;
create trigger spare_the_called before insert on public.audio_calls for each row execute function private.spare_the_called();

/* One's own place stays in sight: the page learns from it that it is out. */
alter policy "who was called" on public.audio_call_participants
  using (user_id = (select private.uid()) or call_id in (select private.my_calls())
    and call_id in (select c.id from public.audio_calls c
      where c.conversation_id in (select private.my_conversations())));
