-- The copy of each account's data over which devices synchronise. Clients can't use its tables: the
-- procedures below are the only way in, and since there are no policies, row security refuses
-- everybody else.
create schema tavrin;

create table tavrin.documents (
  user_id uuid primary key references auth.users on delete cascade,
  -- The time of the last change. As a text, it still sorts like a time, and devices can send it
  -- back unchanged.
  version text not null,
  -- The sessions that know this version and may therefore replace it. The first one has made it.
  seen_by uuid[] not null,
  -- The version from which the first of these sessions started. It has made all later ones itself.
  base text not null
);

-- The values stand apart from the row above, so that a device that only asks for news doesn't load
-- them.
create table tavrin.document_values (
  user_id uuid references tavrin.documents on delete cascade,
  key text,
  version text not null,
  size integer not null,
  -- The ids of a list's records, in order. The records have a table of their own, so that an edit
  -- writes one record and not the whole list.
  ids text[],
  -- Any value that is no list of records. A deleted value stays as null, or no device would hear of
  -- it. The type is json and not jsonb, which would change the order of fields: devices compare
  -- texts first.
  value json,
  -- A device gets the whole list if it knows only versions before this one.
  whole_since text not null,
  primary key (user_id, key)
);

create table tavrin.document_records (
  user_id uuid,
  key text,
  id text,
  version text not null,
  record json not null,
  primary key (user_id, key, id),
  foreign key (user_id, key) references tavrin.document_values on delete cascade
);

-- Downloads that don't fit into one answer. They are kept unchanged until the device has all pages.
-- If a crash loses them, the device starts again.
create unlogged table tavrin.transfers (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  session_id uuid not null unique,
  version text not null,
  checksum text not null,
  complete boolean not null default false,
  started_at timestamptz not null default now()
);
create index on tavrin.transfers (user_id);

create unlogged table tavrin.transfer_pages (
  transfer_id uuid references tavrin.transfers on delete cascade,
  number bigint,
  is_last boolean not null,
  content text not null,
  primary key (transfer_id, number)
);

alter table tavrin.documents enable row level security;
alter table tavrin.document_values enable row level security;
alter table tavrin.document_records enable row level security;
alter table tavrin.transfers enable row level security;
alter table tavrin.transfer_pages enable row level security;

create function tavrin.session_id() returns uuid language sql stable set search_path = '' as $$
  select (auth.jwt() ->> 'session_id')::uuid
$$;

-- Refuses a request for good. After this code and status, no device sends the same request again.
create function tavrin.refuse(p_status integer, p_message text) returns void
language plpgsql set search_path = '' as $$
begin
  raise sqlstate 'PGRST' using
    message = json_build_object('code', 'SYNC_REJECTED', 'message', p_message)::text,
    detail = json_build_object('status', p_status, 'headers', json_build_object())::text;
end $$;

-- The records of a value that devices merge one by one: those of a list, or the single marks of
-- deletions.
create function tavrin.records_of(p_key text, p_value json)
returns table (id text, record json, place bigint) language sql immutable set search_path = '' as $$
  select record ->> 'id', record, place
  from json_array_elements(case json_typeof(p_value) when 'array' then p_value else '[]' end)
    with ordinality as list (record, place)
  union all
  select buckets.key || ' ' || marks.key, marks.value, 0
  from
    json_each(
      case when p_key = 'nefo-deleted-ids' and json_typeof(p_value) = 'object' then p_value else '{}' end
    ) as buckets,
    json_each(case json_typeof(buckets.value) when 'object' then buckets.value else '{}' end) as marks
$$;

-- Stores a value, and answers whether it has changed anything. If `p_gone` names the records that
-- were deleted, the value holds only those that are new or different, and all others stay.
create function tavrin.store_value(
  p_user uuid, p_key text, p_value json, p_version text, p_gone text[] default null
) returns boolean language plpgsql set search_path = '' as $$
declare
  v_old tavrin.document_values;
  v_ids text[];
  v_size integer := octet_length(p_value::text);
  v_changed boolean;
  v_lost boolean;
begin
  select * into v_old from tavrin.document_values where user_id = p_user and key = p_key;
  select coalesce(array_agg(id order by place, id), '{}') into v_ids
  from tavrin.records_of(p_key, p_value)
  having count(*) = count(distinct id)
    and json_typeof(p_value) = case p_key when 'nefo-deleted-ids' then 'object' else 'array' end;

  if p_gone is not null then
    if v_ids is null then
      perform tavrin.refuse(400, 'sync_patch_invalid');
    end if;
    v_size := v_size + coalesce(v_old.size, 0) - (
      select coalesce(sum(octet_length(record::text)), 0) from tavrin.document_records
      where user_id = p_user and key = p_key and id = any (v_ids || p_gone)
    );
    -- The order doesn't matter, since devices sort a list by what its records say.
    v_ids := array(
      select id from unnest(v_ids) with ordinality as given (id, place)
      where id <> all (coalesce(v_old.ids, '{}')) order by place
    ) || array(
      select id from unnest(v_old.ids) with ordinality as known (id, place)
      where id <> all (p_gone) order by place
    );
  end if;

  if v_ids is null and v_old.ids is null
    and coalesce(v_old.value, 'null')::text = p_value::text
  then
    return false;
  end if;
  insert into tavrin.document_values values (
    p_user, p_key, p_version, v_size, v_ids,
    case when v_ids is null then p_value end, p_version
  )
  on conflict do nothing;

  with written as (
    insert into tavrin.document_records
    select p_user, p_key, given.id, p_version, given.record
    from tavrin.records_of(p_key, p_value) as given
      left join tavrin.document_records as stored
        on stored.user_id = p_user and stored.key = p_key and stored.id = given.id
    where v_ids is not null and given.record::text is distinct from stored.record::text
    on conflict (user_id, key, id) do update set version = excluded.version, record = excluded.record
    returning id
  ),
  gone as (
    delete from tavrin.document_records
    where user_id = p_user and key = p_key and id = any (array(
      select id from tavrin.document_records where user_id = p_user and key = p_key
      except select unnest(v_ids)
    ))
    returning id, record
  )
  select
    exists (select from written) or exists (select from gone) or v_old.ids is distinct from v_ids,
    -- If a record was removed without a later mark of its deletion, devices that still have it need
    -- the whole list to notice that it is missing.
    exists (
      select from gone where not exists (
        select from tavrin.document_records as marks
        where user_id = p_user and key = 'nefo-deleted-ids' and id = p_key || ' ' || gone.id
          and marks.record #>> '{}' >= coalesce(gone.record ->> 'updatedAt', '')
      )
    )
  into v_changed, v_lost;

  if v_ids is null or v_changed then
    update tavrin.document_values
    set version = p_version, size = v_size,
      -- The database doesn't write a long value again if it is given the stored one itself.
      ids = case when ids = v_ids then ids else v_ids end,
      value = case when v_ids is null then p_value end,
      whole_since = case when v_lost then p_version else whole_since end
    where user_id = p_user and key = p_key;
  end if;
  return v_ids is null or v_changed;
end $$;

-- A value. Of a list, only records that are newer than a version or asked for by their id, if these
-- are given.
create function tavrin.read_value(
  p_stored tavrin.document_values, p_since text default null, p_wanted text[] default null
) returns json language sql stable set search_path = '' as $$
  with part as materialized (
    select id, record, place
    from unnest(p_stored.ids) with ordinality as list (id, place)
      join tavrin.document_records using (id)
    where user_id = p_stored.user_id and key = p_stored.key
      and (p_since is null or version > p_since or id = any (p_wanted))
  )
  select case
    when p_stored.ids is null then p_stored.value
    when p_stored.key = 'nefo-deleted-ids' then (
      select coalesce(json_object_agg(bucket, marks), '{}')
      from (
        select split_part(id, ' ', 1) as bucket,
          json_object_agg(substr(id, strpos(id, ' ') + 1), record) as marks
        from part group by bucket
      ) as buckets
    )
    else (select coalesce(json_agg(record order by place), '[]') from part)
  end
$$;

-- The ids of the records that have changed on the device. It gets the stored ones, too, so that it
-- can merge both.
create function tavrin.wanted_ids(p_key text, p_request jsonb) returns text[]
language sql immutable set search_path = '' as $$
  select case
    when p_key in ('nefo-pasteboard', 'nefo-board-recovery') then (
      select array_agg(id) from jsonb_array_elements_text(p_request -> 'local_ids') as id
    )
    when p_key = 'nefo-deleted-ids' then (
      select array_agg(substr(bucket, length('deleted:') + 1) || ' ' || id)
      from jsonb_each(p_request -> 'item_ids') as asked (bucket, ids),
        jsonb_array_elements_text(ids) as id
      where bucket like 'deleted:%'
    )
    else (select array_agg(id) from jsonb_array_elements_text(p_request -> 'item_ids' -> p_key) as id)
  end
$$;

-- Leaves out long texts, such as pictures within a card, if the device has sent their hashes and so
-- already holds them.
create function tavrin.leave_out_known(p_key text, p_list json, p_hashes jsonb)
returns table (list json, string_refs jsonb) language sql immutable set search_path = '' as $$
  with fields as materialized (
    select place, field, value, rank, case
      when field in ('content', 'text', 'note', 'description')
        and json_typeof(value) = 'string' and octet_length(value::text) > 256
        then encode(sha256(convert_to(value #>> '{}', 'UTF8')), 'hex')
    end as hash
    from tavrin.records_of(p_key, p_list),
      json_each(record) with ordinality as fields (field, value, rank)
  ),
  records as (
    select place, json_object_agg(field, value order by rank)
      filter (where hash is null or not p_hashes ? hash) as record
    from fields group by place
  )
  select
    (select json_agg(record order by place) from records),
    (
      select jsonb_agg(jsonb_build_array(p_key, place - 1, field, hash))
      from fields where p_hashes ? hash
    )
$$;

create function tavrin.read_document(p_user uuid, p_version text, p_request jsonb) returns text
language sql stable set search_path = '' as $$
  with request as (
    select
      nullif(p_request -> 'hashes', 'null') as known,
      p_request -> 'force_board' = 'true' as whole_board,
      nullif(p_request -> 'known_strings', '[]') as known_strings
  ),
  stored as (
    select document_values as entry, key, ids, version, whole_since,
      tavrin.wanted_ids(key, p_request) as wanted
    from tavrin.document_values where user_id = p_user
  ),
  told as (
    -- If the value has changed on the device, `known` has no version for it, but `__items_v2` still
    -- has.
    select stored.*, coalesce(
      known ->> key,
      case when wanted is not null then known -> '__items_v2' -> key ->> 'version' end
    ) as told
    from stored, request
  ),
  compared as (
    select told.*, case
      when whole_board and key in ('nefo-pasteboard', 'nefo-board-recovery') then null
      -- After the database was restored from a backup, a device may know a version that is newer
      -- than the stored one. Then it gets everything.
      when told between whole_since and version then told
    end as since
    from told, request
  ),
  newer as materialized (
    select key, ids, tavrin.read_value(entry, since, wanted) as part
    from compared
    where since is null or version > since or wanted is not null or key = 'nefo-sync-meta'
  ),
  sent as (
    select
      key, coalesce(list, part) as part, string_refs,
      (select count(*) from tavrin.records_of(key, part)) < cardinality(ids) as is_partial
    from newer, request, tavrin.leave_out_known(
      key,
      case
        when known_strings is not null and ids is not null and key in (
          'nefo-pasteboard', 'nefo-board-recovery', 'nefo-tasks', 'nefo-archived-tasks',
          'nefo-cancelled-tasks'
        ) then part
      end,
      known_strings
    )
  )
  select json_build_object(
    'exists', true,
    'full', (select known is null from request),
    'updated_at', p_version,
    'data', (select coalesce(json_object_agg(key, part), '{}') from sent),
    -- The lists of which only a part is sent. A record that is missing in any other list is not
    -- stored any more.
    'partial', (select coalesce(json_agg(key) filter (where is_partial), '[]') from sent),
    'string_refs', (
      select coalesce(jsonb_agg(ref), '[]') from sent, jsonb_array_elements(string_refs) as ref
    ),
    'hashes', coalesce(jsonb_object_agg(key, version), '{}') || jsonb_build_object(
      '__items_v2',
      coalesce(
        jsonb_object_agg(key, jsonb_build_object('version', version)) filter (where ids is not null),
        '{}'
      )
    )
  )::text
  from stored
$$;

create function tavrin.mark_seen(p_user uuid, p_version text) returns void
language sql set search_path = '' as $$
  update tavrin.documents set seen_by = seen_by || tavrin.session_id()
  where user_id = p_user and version = p_version and tavrin.session_id() <> all (seen_by)
$$;

-- A version that is later than the last one, even if the clock was set back.
create function tavrin.next_version(p_last text) returns text
language sql volatile set search_path = '' as $$
  select to_char(
    greatest(clock_timestamp(), p_last::timestamptz + interval '1 microsecond') at time zone 'UTC',
    'YYYY-MM-DD"T"HH24:MI:SS.US"Z"'
  )
$$;

create function tavrin.is_too_large(p_user uuid) returns boolean
language sql stable set search_path = '' as $$
  select sum(size) > 16777216 or count(*) > 64 from tavrin.document_values where user_id = p_user
$$;

create function public.check_sync(p_last_pulled_at text) returns json
language plpgsql security definer set search_path = '' as $$
declare
  v_version text := (select version from tavrin.documents where user_id = auth.uid());
begin
  perform tavrin.mark_seen(auth.uid(), p_last_pulled_at);
  return json_build_object('has_new_data', v_version is distinct from p_last_pulled_at);
end $$;

create function public.get_sync_info() returns json
language sql stable security definer set search_path = '' as $$
  select json_build_object(
    'exists', version is not null, 'user_id', auth.uid(), 'updated_at', version, 'meta', coalesce(meta, '{}')
  )
  from (
    select
      (select version from tavrin.documents where user_id = auth.uid()),
      (
        select value from tavrin.document_values
        where user_id = auth.uid() and key = 'nefo-sync-meta'
      ) as meta
  ) as found
$$;

create function public.verify_sync_values(p_values jsonb) returns json
language sql stable security definer set search_path = '' as $$
  select json_build_object(
    'exists', exists (select from tavrin.documents where user_id = auth.uid()),
    'matches', coalesce(
      json_object_agg(
        given.key, coalesce(tavrin.read_value(stored)::jsonb, 'null') = given.value
      ),
      '{}'
    )
  )
  from jsonb_each(p_values) as given
    left join tavrin.document_values as stored on stored.user_id = auth.uid() and stored.key = given.key
$$;

create function public.pull_sync_page(p_request jsonb, p_transfer text, p_offset bigint) returns json
language plpgsql security definer set search_path = '' as $$
declare
  c_page constant integer := 262144;
  v_user uuid := auth.uid();
  v_version text;
  v_content text;
  v_last integer;
  v_transfer tavrin.transfers;
  v_page tavrin.transfer_pages;
begin
  if p_transfer is null then
    -- Locks the document, so that the values that are read belong to this version.
    select version into v_version from tavrin.documents where user_id = v_user for update;
    if not found then
      return json_build_object('complete', true, 'result', json_build_object('exists', false));
    end if;
    v_content := tavrin.read_document(v_user, v_version, p_request);
    delete from tavrin.transfers
    where session_id = tavrin.session_id()
      or user_id = v_user and started_at < now() - interval '1 day';
    v_last := (length(v_content) - 1) / c_page;
    if v_last = 0 then
      perform tavrin.mark_seen(v_user, v_version);
      return json_build_object('complete', true, 'result', v_content::json);
    end if;
    insert into tavrin.transfers (user_id, session_id, version, checksum)
    values (
      v_user, tavrin.session_id(), v_version,
      encode(sha256(convert_to(v_content, 'UTF8')), 'hex')
    )
    returning * into v_transfer;
    insert into tavrin.transfer_pages
    select v_transfer.id, number, number = v_last, substr(v_content, number * c_page + 1, c_page)
    from generate_series(0, v_last) as number;
  else
    select * into v_transfer from tavrin.transfers where user_id = v_user and id::text = p_transfer;
    if not found then
      perform tavrin.refuse(410, 'sync_transfer_expired');
    end if;
  end if;

  select * into v_page from tavrin.transfer_pages
  where transfer_id = v_transfer.id and number = p_offset;
  if not found then
    perform tavrin.refuse(409, 'sync_transfer_mismatch');
  end if;
  if v_page.is_last then
    perform tavrin.mark_seen(v_user, v_transfer.version);
    update tavrin.transfers set complete = true where id = v_transfer.id and not complete;
  end if;
  return json_build_object(
    'chunk', v_page.content,
    'offset', p_offset,
    'next', p_offset + 1,
    'transfer', v_transfer.id,
    'checksum', v_transfer.checksum,
    'complete', v_page.is_last
  );
end $$;

-- Stores what has changed on a device. `p_last_pulled_at` is the version that the device has
-- merged, since a download may get lost on the way or in a crash. If a device doesn't send it,
-- everything counts as merged that its session was sent. `p_gone` names the lists of which only
-- changes are sent, each with the ids of deleted records.
create function public.patch_sync_data(
  p_patch json, p_last_pulled_at text default null, p_gone json default '{}'
) returns json
language plpgsql security definer set search_path = '' as $$
declare
  c_never constant text := '1970-01-01T00:00:00.000Z';
  v_user uuid := auth.uid();
  v_session uuid := tavrin.session_id();
  v_document tavrin.documents;
  v_is_author boolean;
  v_has_seen boolean;
  v_version text;
  v_changed boolean;
  v_key text;
  v_value json;
  v_gone text[];
begin
  if json_typeof(p_patch) is distinct from 'object'
    or exists (select from json_object_keys(p_patch) as key where key !~ '^nefo-[a-z0-9-]{1,59}$')
  then
    perform tavrin.refuse(400, 'sync_patch_invalid');
  end if;
  -- Devices that write at the same time wait here for each other, even if the account has no copy
  -- yet.
  insert into tavrin.documents values (v_user, c_never, array[v_session], c_never)
  on conflict do nothing;
  select * into v_document from tavrin.documents where user_id = v_user for update;
  v_is_author := v_document.seen_by[1] = v_session;
  v_changed := v_document.version = c_never;
  v_has_seen := case
    -- Changes of single records fit only the version from which they were made. The answer to
    -- earlier changes may have got lost, or the copy itself.
    when p_gone::text <> '{}' then
      p_last_pulled_at = case when v_changed then '' else v_document.version end
    when v_changed then true
    when p_last_pulled_at is null then v_session = any (v_document.seen_by)
    else p_last_pulled_at = v_document.version
      or v_is_author and p_last_pulled_at between v_document.base and v_document.version
  end;
  if v_has_seen is not true then
    perform tavrin.refuse(409, 'sync_version_unseen');
  end if;

  v_version := tavrin.next_version(v_document.version);
  -- The marks of deletions come first, since `store_value` needs them to tell deleted records from
  -- lost ones.
  for v_key, v_value in select * from json_each(p_patch) order by key <> 'nefo-deleted-ids' loop
    v_gone := case
      when p_gone -> v_key is not null then array(select json_array_elements_text(p_gone -> v_key))
    end;
    v_changed := tavrin.store_value(v_user, v_key, v_value, v_version, v_gone) or v_changed;
  end loop;
  if tavrin.is_too_large(v_user) then
    perform tavrin.refuse(413, 'sync_data_too_large');
  end if;

  if v_changed then
    update tavrin.documents
    set version = v_version,
      seen_by = array[v_session],
      base = case when v_is_author then base else version end
    where user_id = v_user;
  end if;
  -- A device that sends changes has already stored what it has downloaded.
  delete from tavrin.transfers where session_id = v_session and complete;
  return json_build_object('updated_at', case when v_changed then v_version else v_document.version end);
end $$;

-- Unless this is revoked, everybody may call a new function.
revoke execute on all functions in schema tavrin from public;
revoke execute on function
  public.check_sync, public.get_sync_info, public.verify_sync_values, public.pull_sync_page,
  public.patch_sync_data
from public, anon;
grant execute on function
  public.check_sync, public.get_sync_info, public.verify_sync_values, public.pull_sync_page,
  public.patch_sync_data
to authenticated;
