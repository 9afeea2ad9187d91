-- The tables whose changes reach open pages. A subscription to any other stays silent without a word.
alter publication supabase_realtime add table
  public.profiles,
  public.devices,
  public.conversations,
  public.conversation_members,
  public.messages,
  public.message_receipts,
  public.message_reactions,
  public.conversation_device_keys,
  public.conversation_key_requests,
  public.ai_rooms,
  public.audio_calls,
  public.audio_call_participants,
  public.audio_call_signals;
