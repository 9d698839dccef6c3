-- The parts of a hosted project that exist before its own migrations, as far as they are used here.
create role anon nologin;
create role authenticated nologin;
create role service_role nologin bypassrls;

create schema auth;
create table auth.users (
  id uuid primary key default gen_random_uuid(),
  email text unique,
  encrypted_password text,
  email_confirmed_at timestamptz,
  created_at timestamptz not null default now()
);
create table auth.sessions (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade
);

create function auth.jwt() returns jsonb language sql stable as $$
  select nullif(current_setting('request.jwt.claims', true), '')::jsonb
$$;
create function auth.uid() returns uuid language sql stable as $$
  select (auth.jwt() ->> 'sub')::uuid
$$;

create schema storage;
create table storage.buckets (
  id text primary key,
  name text not null unique,
  public boolean default false,
  file_size_limit bigint,
  allowed_mime_types text[]
);
create table storage.objects (
  id uuid primary key default gen_random_uuid(),
  bucket_id text references storage.buckets,
  name text,
  owner_id text,
  metadata jsonb,
  unique (bucket_id, name)
);
alter table storage.buckets enable row level security;
alter table storage.objects enable row level security;

grant usage on schema public, auth, storage to anon, authenticated, service_role;
grant all on all tables in schema storage to anon, authenticated, service_role;
-- Everything that a migration adds to this schema is open to all roles, unless it says otherwise.
alter default privileges in schema public grant all on tables to anon, authenticated, service_role;
alter default privileges in schema public grant all on functions to anon, authenticated, service_role;

-- Encrypted secrets that only the owner of the database can read. The key is lost when the server ends.
create schema vault;
create extension pgcrypto with schema vault;
create table vault.master_key as select gen_random_uuid()::text as key;
create table vault.secrets (
  id uuid primary key default gen_random_uuid(),
  secret bytea not null
);
create function vault.create_secret(new_secret text) returns uuid language sql as $$
  insert into vault.secrets (secret)
  select vault.pgp_sym_encrypt(new_secret, key) from vault.master_key
  returning id
$$;
create view vault.decrypted_secrets as
  select id, vault.pgp_sym_decrypt(secret, key) as decrypted_secret
  from vault.secrets, vault.master_key;
