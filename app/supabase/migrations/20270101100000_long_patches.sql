-- A long patch, such as that of a backup which takes the place of everything, doesn't get through a
-- slow line in one request. Its parts are held until all are here, so that other devices never see
-- half of it.
create unlogged table tavrin.held_parts (
  session_id uuid,
  name text,
  user_id uuid not null references auth.users on delete cascade,
  patch json not null,
  held_at timestamptz not null default now(),
  primary key (session_id, name)
);
create index on tavrin.held_parts (user_id);
alter table tavrin.held_parts enable row level security;

-- `p_name` tells parts with different content apart, so that a device which was interrupted can
-- leave out those that are here.
create function public.hold_sync_part(p_name text, p_patch json) returns json
language plpgsql security definer set search_path = '' as $$
begin
  delete from tavrin.held_parts where (session_id, name) in (
    select session_id, name from tavrin.held_parts as parts
    where held_at < now() - interval '1 hour'
      or not exists (select from auth.sessions where sessions.id = parts.session_id)
    -- Another device may be deleting the same rows right now.
    for update skip locked
  );
  insert into tavrin.held_parts values (tavrin.session_id(), p_name, auth.uid(), p_patch)
  on conflict (session_id, name) do update set held_at = now();
  if (
    select sum(pg_column_size(patch)) > 33554432 from tavrin.held_parts where user_id = auth.uid()
  ) then
    perform tavrin.refuse(413, 'sync_data_too_large');
  end if;
  return '{}';
end $$;

-- Does what `patch_sync_data` does, with the held parts added to the patch. A list may be spread
-- over several of them. Answers which parts are missing, if any are.
create function public.patch_held_sync_data(
  p_names text[], p_patch json, p_last_pulled_at text, p_gone json
) returns json language plpgsql security definer set search_path = '' as $$
declare
  v_session uuid := tavrin.session_id();
  v_missing text[] := array(
    select unnest(p_names) except select name from tavrin.held_parts where session_id = v_session
  );
  v_patch json;
begin
  if v_missing <> '{}' then
    return json_build_object('missing', v_missing);
  end if;
  with entries as materialized (
    select number, key, value
    from unnest(p_names) with ordinality as given (name, number)
      join tavrin.held_parts on session_id = v_session and held_parts.name = given.name,
      json_each(patch)
    union all
    select 0, key, value from json_each(p_patch)
  ),
  joined as (
    select key, value from entries where json_typeof(value) <> 'array' or value::text ~ '^\s*\[\s*\]'
    union all
    select key, json_agg(record order by number, place)
    from entries,
      json_array_elements(case json_typeof(value) when 'array' then value else '[]' end)
        with ordinality as list (record, place)
    group by key
  )
  select json_object_agg(key, value) into v_patch from joined;
  delete from tavrin.held_parts where session_id = v_session;
  return public.patch_sync_data(v_patch, p_last_pulled_at, p_gone);
end $$;

revoke execute on function public.hold_sync_part, public.patch_held_sync_data from public, anon;
grant execute on function public.hold_sync_part, public.patch_held_sync_data to authenticated;
