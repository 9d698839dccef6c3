-- The personal keys with which phones, scripts and assistants reach an account's tasks and board.
create table tavrin.api_keys (
  user_id uuid primary key references auth.users on delete cascade,
  digest text not null unique check (digest ~ '^[0-9a-f]{64}$'),
  -- The encrypted key, by which the user can see it again. Without it, the key works all the same.
  secret_id uuid,
  created_at timestamptz not null
);
alter table tavrin.api_keys enable row level security;

create function tavrin.forget_api_key() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from vault.secrets where id = old.secret_id;
  return null;
end $$;

-- Removes the encrypted key, also if the whole account is deleted.
create trigger forget_api_key after update or delete on tavrin.api_keys
for each row execute function tavrin.forget_api_key();

create function public.manage_task_api_key(p_action text, p_hash text default null) returns json
language plpgsql security definer set search_path = '' as $$
declare
  v_user uuid := auth.uid();
  v_is_ready boolean := exists (select from tavrin.documents where user_id = v_user);
  v_token text;
  v_error text;
  v_key tavrin.api_keys;
begin
  if p_action = 'rotate' and v_is_ready then
    -- A client that makes the key itself sends only its digest.
    v_token := case when p_hash is null then
      'tavrin_' || replace(gen_random_uuid()::text || gen_random_uuid()::text, '-', '')
    end;
    insert into tavrin.api_keys values (
      v_user,
      coalesce(p_hash, encode(sha256(convert_to(v_token, 'UTF8')), 'hex')),
      case when p_hash is null then vault.create_secret(v_token) end,
      clock_timestamp()
    )
    on conflict (user_id) do update
    set digest = excluded.digest, secret_id = excluded.secret_id, created_at = excluded.created_at;
  elsif p_action = 'rotate' then
    v_error := 'cloud_data_missing';
  elsif p_action = 'revoke' then
    delete from tavrin.api_keys where user_id = v_user;
  end if;

  select * into v_key from tavrin.api_keys where user_id = v_user;
  if p_action = 'reveal' and v_key.user_id is not null then
    select decrypted_secret into v_token from vault.decrypted_secrets where id = v_key.secret_id;
    v_error := case when v_token is null then 'key_not_recoverable' end;
  end if;
  return json_strip_nulls(json_build_object(
    'enabled', v_key.user_id is not null,
    'cloudReady', v_is_ready,
    'createdAt', v_key.created_at,
    'token', v_token,
    'error', v_error
  ));
end $$;

revoke execute on function tavrin.forget_api_key from public;
revoke execute on function public.manage_task_api_key from public, anon;
grant execute on function public.manage_task_api_key to authenticated;
