-- What agents propose is carried out once, at whichever computers people agree to it.
alter table private.ai_errands add column proposal text unique;

create or replace function private.forget_ai_errands() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from private.ai_errands
    where at < now() - case when proposal is null or state = 'ready' then interval '1 day' else interval '31 days' end;
  -- that it was carried out is all that is left: tasks are kept for a month
  update private.ai_errands set content = '', result = null where at < now() - interval '1 day' and content <> '';
  return null;
end $$;
