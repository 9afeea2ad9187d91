-- What a hosted project looks like to the role `owner`, which pushes the migrations there: it is no superuser, and the
-- schemas of the platform belong to others. Runs after `platform.sql`.

create role owner login createrole bypassrls password 'secret';
create role auth_admin;
create role realtime_admin;
grant anon, authenticated, service_role, realtime_admin to owner;
grant create on database hosted to owner;
grant all on schema public to owner;
alter default privileges for role owner in schema public grant all on tables to anon, authenticated, service_role;
alter default privileges for role owner in schema public grant all on sequences to anon, authenticated, service_role;
alter default privileges for role owner in schema public grant execute on functions to anon, authenticated, service_role;

alter schema auth owner to auth_admin;
alter table auth.users owner to auth_admin;
alter table auth.sessions owner to auth_admin;
alter table auth.one_time_tokens owner to auth_admin;
grant usage on schema auth, realtime to owner;
grant all on all tables in schema auth to owner;
alter table realtime.messages owner to realtime_admin;
alter publication supabase_realtime owner to owner;

create schema storage;
create table storage.buckets (id text primary key, name text not null unique, public boolean, file_size_limit bigint);
create schema vault;
create table vault.decrypted_secrets (name text, decrypted_secret text);
insert into vault.decrypted_secrets values ('project_url', 'https://project.example'), ('service_key', 'a key');
create schema net;
create table net.asked (url text, headers jsonb);
create function net.http_post(url text, headers jsonb) returns void language sql as 'insert into net.asked values (url, headers)';
create schema cron;
create table cron.job (name text, schedule text, command text);
create function cron.schedule(name text, schedule text, command text) returns void language sql as
  'insert into cron.job values (name, schedule, command)';
grant usage on schema storage, vault, net, cron to owner;
grant all on all tables in schema storage, vault, net, cron to owner;
