-- A message that claimed two results would keep the second from ever being posted.
alter table public.messages add constraint messages_one_source
  check (num_nonnulls(source_ai_brain_task_id, source_ai_brain_operation_id, source_ai_video_job_id) <= 1);
