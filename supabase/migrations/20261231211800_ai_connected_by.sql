-- Whoever connects the same service again, not having heard that it worked, gets the one that stands.
alter table public.ai_project_connections add column connected_by uuid references public.profiles on delete set null;
create index ai_project_connections_connected_by on public.ai_project_connections (connected_by);
