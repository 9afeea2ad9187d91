-- Whoever has an agent could have turned it into another: somebody's draft, or one that costs something.
create trigger agent_turned before update on public.ai_user_agent_instances for each row
  when (old.template_id <> new.template_id) execute function private.agent_taken();
create trigger agent_turned before update on public.ai_agents for each row
  when (old.template_id <> new.template_id) execute function private.agent_taken();
create trigger agent_turned before update on public.ai_room_agent_installations for each row
  when (old.template_id <> new.template_id) execute function private.agent_taken();
