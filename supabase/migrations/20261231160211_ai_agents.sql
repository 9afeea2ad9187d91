-- Agents that people choose, change and share, and the models that may work for them.

create table public.ai_model_providers (
  id text primary key,
  name text not null,
  logo_url text,
  supports_vision boolean not null default false,
  supports_tools boolean not null default false,
  supports_browser boolean not null default false,
  supports_reasoning boolean not null default false,
  enabled boolean not null default true,
  sort_order integer not null
);

create table public.llm_models (
  id text primary key,
  provider_id text not null references public.ai_model_providers on delete cascade,
  name text not null,
  description text,
  capabilities text[] not null default '{}',
  -- only what the service can really call
  available boolean not null default false,
  availability_status text not null default 'unavailable'
    check (availability_status in ('pending', 'checking', 'verified', 'unavailable')),
  sort_order integer not null
);
create index llm_models_provider on public.llm_models (provider_id);

create table public.marketplace_config (
  id text primary key,
  platform_fee_percent numeric not null,
  creator_revenue_percent numeric not null
);

create table public.ai_agent_templates (
  id text primary key check (char_length(id) between 1 and 100),
  core_id text,
  slug text,
  -- nobody: the platform's own
  owner_id uuid references public.profiles on delete cascade,
  owner_type text not null check (owner_type in ('ruvo', 'community', 'user')),
  name text not null check (char_length(name) between 1 and 200),
  name_en text,
  description text not null check (char_length(description) <= 4000),
  avatar_url text check (char_length(avatar_url) <= 2000),
  category text not null,
  role text not null check (char_length(role) <= 4000),
  purpose text,
  response_style text,
  instructions text not null check (char_length(instructions) <= 60000),
  restrictions text[] not null default '{}',
  capabilities text[] not null default '{}',
  model_strategy jsonb not null,
  model_profile text not null default 'balanced',
  model_policy text,
  required_connection_types text[] not null default '{}',
  permission_defaults jsonb,
  official boolean not null default false,
  verified boolean not null default false,
  featured boolean not null default false,
  template_kind text not null check (template_kind in ('core', 'workflow', 'legacy', 'community', 'user')),
  starter_prompts text[] not null default '{}',
  status text not null check (status in ('draft', 'review', 'published', 'paused', 'rejected', 'archived')),
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
create index ai_agent_templates_owner on public.ai_agent_templates (owner_id);

create table public.ai_agent_listings (
  id uuid primary key default gen_random_uuid(),
  agent_template_id text not null unique references public.ai_agent_templates on delete cascade,
  creator_id uuid references public.profiles on delete cascade,
  title text not null check (char_length(title) between 1 and 200),
  category text not null,
  price_type text not null check (price_type in ('free', 'one_time', 'subscription', 'usage')),
  price_amount numeric check (price_amount > 0),
  currency text,
  rating numeric not null default 0,
  reviews_count integer not null default 0,
  installs_count integer not null default 0,
  supported_model_ids text[] not null default '{}',
  required_connection_types text[] not null default '{}',
  status text not null check (status in ('draft', 'review', 'published', 'paused', 'rejected')),
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
create index ai_agent_listings_creator on public.ai_agent_listings (creator_id);

/* An agent as one person has it: with their changes, and with what they let it do. */
create table public.ai_user_agent_instances (
  id uuid primary key default gen_random_uuid(),
  profile_id uuid not null references public.profiles on delete cascade,
  template_id text not null references public.ai_agent_templates on delete cascade,
  name text not null check (char_length(name) between 1 and 200),
  purpose text,
  response_style text,
  instructions text check (char_length(instructions) <= 60000),
  restrictions text[] not null default '{}',
  capabilities text[] not null default '{}',
  model_strategy jsonb,
  model_profile text,
  permission_ceiling jsonb,
  source_preset_version text,
  status text not null default 'active',
  updated_at timestamptz not null default now(),
  unique (profile_id, template_id)
);
create index ai_user_agent_instances_template on public.ai_user_agent_instances (template_id);

create table public.ai_agent_model_preferences (
  owner_id uuid default auth.uid() references public.profiles on delete cascade,
  template_id text references public.ai_agent_templates on delete cascade,
  strategy jsonb not null,
  updated_at timestamptz not null default now(),
  primary key (owner_id, template_id)
);
create index ai_agent_model_preferences_template on public.ai_agent_model_preferences (template_id);

create trigger touch before insert or update on public.ai_agent_templates
  for each row execute function private.touch();
create trigger touch before insert or update on public.ai_agent_listings
  for each row execute function private.touch();
create trigger touch before insert or update on public.ai_user_agent_instances
  for each row execute function private.touch();
create trigger touch before insert or update on public.ai_agent_model_preferences
  for each row execute function private.touch();

/* Published agents are there for everybody while they cost nothing: no payment could be checked yet. Whoever has one
   keeps it. */
create function private.agent_taken() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.uid();
begin
  if not exists (select from public.ai_agent_templates t where t.id = new.template_id and (t.owner_id = me
      or t.status = 'published' and not exists (select from public.ai_agent_listings l
        where l.agent_template_id = t.id and l.price_type <> 'free')))
    and not exists (select from public.ai_user_agent_instances i
      where i.profile_id = me and i.template_id = new.template_id) then
    perform private.refuse('Этого агента нельзя добавить: он платный или больше не опубликован.');
  end if;
  return new;
end $$;
create trigger agent_taken before insert on public.ai_user_agent_instances
  for each row execute function private.agent_taken();

-- Rights.

alter table public.ai_model_providers enable row level security;
alter table public.llm_models enable row level security;
alter table public.marketplace_config enable row level security;
grant select on public.ai_model_providers, public.llm_models, public.marketplace_config to authenticated;
create policy "everybody" on public.ai_model_providers for select to authenticated using (true);
create policy "everybody" on public.llm_models for select to authenticated using (true);
create policy "everybody" on public.marketplace_config for select to authenticated using (true);

alter table public.ai_agent_templates enable row level security;
grant select, insert, update on public.ai_agent_templates to authenticated;
create policy "published, and one's own" on public.ai_agent_templates for select to authenticated
  using (owner_id = (select private.uid()) or status = 'published' and (select private.uid()) is not null);
-- marks of trust and the platform's names are not for people to give themselves
create policy "one's own, to make" on public.ai_agent_templates for insert to authenticated
  with check (owner_id = (select private.uid()) and id !~* '^ruvo-' and owner_type <> 'ruvo'
    and template_kind in ('community', 'user') and not (official or verified or featured));
create policy "one's own, to change" on public.ai_agent_templates for update to authenticated
  using (owner_id = (select private.uid()))
  with check (owner_id = (select private.uid()) and id !~* '^ruvo-' and owner_type <> 'ruvo'
    and template_kind in ('community', 'user') and not (official or verified or featured));

alter table public.ai_agent_listings enable row level security;
grant select,
  insert (agent_template_id, creator_id, title, category, price_type, price_amount, currency, supported_model_ids,
    required_connection_types, status, updated_at),
  update (agent_template_id, creator_id, title, category, price_type, price_amount, currency, supported_model_ids,
    required_connection_types, status, updated_at) on public.ai_agent_listings to authenticated;
create policy "published, and one's own" on public.ai_agent_listings for select to authenticated
  using (creator_id = (select private.uid()) or status = 'published' and (select private.uid()) is not null);
create policy "of one's own agent, to make" on public.ai_agent_listings for insert to authenticated
  with check (creator_id = (select private.uid())
    and agent_template_id in (select t.id from public.ai_agent_templates t where t.owner_id = (select private.uid())));
create policy "of one's own agent, to change" on public.ai_agent_listings for update to authenticated
  using (creator_id = (select private.uid()))
  with check (creator_id = (select private.uid())
    and agent_template_id in (select t.id from public.ai_agent_templates t where t.owner_id = (select private.uid())));

alter table public.ai_user_agent_instances enable row level security;
grant select, insert, update on public.ai_user_agent_instances to authenticated;
create policy "own" on public.ai_user_agent_instances to authenticated using (profile_id = (select private.uid()));

alter table public.ai_agent_model_preferences enable row level security;
grant select, insert, update on public.ai_agent_model_preferences to authenticated;
create policy "own" on public.ai_agent_model_preferences to authenticated using (owner_id = (select private.uid()));

/* The page takes "not found" for done: a repeat, after the first answer got lost, finds nothing any more. */
create function public.delete_my_ai_agent(target_template_id text) returns void
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
  agent public.ai_agent_templates;
begin
  select * into agent from public.ai_agent_templates
    where id = target_template_id and (owner_id = me or status = 'published');
  if agent.id is null then
    raise exception 'AI agent not found';
  end if;
  if agent.owner_id is distinct from me then
    perform private.refuse('Удалить можно только своего агента.');
  end if;
  delete from public.ai_agent_templates where id = agent.id;
end $$;
grant execute on function public.delete_my_ai_agent(text) to authenticated;
