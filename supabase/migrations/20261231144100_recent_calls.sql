-- The calls of all chats in one answer: whoever has hundreds of chats would otherwise ask hundreds of times.

/* As `get_conversation_call_history`, with one more than the page asked for. */
create function public.get_recent_calls(
  before_created_at timestamptz default null, before_id uuid default null, page_size integer default 50) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
begin
  return jsonb_build_object('pageSize', page_size,
    'items', (select coalesce(jsonb_agg(item order by created_at desc, id desc), '[]') from (
      select c.id, c.created_at, jsonb_build_object('id', c.id, 'conversationId', c.conversation_id,
        'createdAt', c.created_at, 'mediaKind', c.media_kind,
        'direction', case c.caller_id when me then 'outgoing' else 'incoming' end,
        'outcome', private.call_outcome(c, own)) as item
      from public.audio_call_participants own join public.audio_calls c on c.id = own.call_id
      join public.conversations chat on chat.id = c.conversation_id
      join public.conversation_members m on m.conversation_id = chat.id and m.user_id = me and m.left_at is null
      where own.user_id = me and c.status not in ('ringing', 'active')
        and c.created_at > greatest(chat.history_cleared_at, now() - make_interval(mins => chat.retention_minutes), '-infinity')
        and (before_created_at is null or c.created_at < before_created_at
          or c.created_at = before_created_at and c.id < before_id)
        and not exists (select from private.call_history_hidden h where h.user_id = me and h.call_id = c.id)
      order by c.created_at desc, c.id desc limit least(greatest(page_size, 1), 100) + 1) page));
end $$;
grant execute on function public.get_recent_calls(timestamptz, uuid, integer) to authenticated;
