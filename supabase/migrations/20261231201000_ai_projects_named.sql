-- Whoever makes a project names it, so that asking again after a lost answer makes no second one.
grant insert (id) on public.ai_projects to authenticated;
