-- What the server function `tasks-api` reads and writes of an account's data. The function acts for
-- the owner of a key, so no client may call the procedures at the end.

-- What an account has used in each period (UTC), whichever key it had. An administrator may change
-- the limits of an account here; null means that there is none.
create table tavrin.api_usage (
  user_id uuid references auth.users on delete cascade,
  period text,
  max_requests integer,
  max_bytes bigint,
  max_snapshots integer,
  started_at timestamptz not null default '-infinity',
  requests integer not null default 0,
  bytes bigint not null default 0,
  snapshots integer not null default 0,
  primary key (user_id, period)
);

-- The answers to requests are kept for a week. A client that has lost one sends its request again,
-- and gets the same answer.
create table tavrin.api_answers (
  user_id uuid references auth.users on delete cascade,
  request_id text,
  -- A hash of the request, since another request with the same id must not get this answer.
  digest text not null,
  answer json not null,
  answered_at timestamptz not null default now(),
  primary key (user_id, request_id)
);

alter table tavrin.api_usage enable row level security;
alter table tavrin.api_answers enable row level security;

-- Counts what a request uses. If that exceeds a limit, counts nothing and answers the seconds to
-- wait.
create function tavrin.charge(
  p_user uuid, p_requests integer, p_bytes bigint, p_snapshots integer default 0
) returns integer language plpgsql set search_path = '' as $$
declare
  v_until timestamptz;
begin
  insert into tavrin.api_usage values
    (p_user, 'minute', 60, null, null),
    (p_user, 'day', 2000, 5242880, 4),
    (p_user, 'month', 30000, 52428800, null)
  on conflict do nothing;
  -- Requests that come at the same time wait here for each other, or together they could exceed a
  -- limit.
  perform from tavrin.api_usage where user_id = p_user order by period for update;
  update tavrin.api_usage
  set started_at = date_trunc(period, now(), 'UTC'), requests = 0, bytes = 0, snapshots = 0
  where user_id = p_user and started_at < date_trunc(period, now(), 'UTC');

  select max(started_at + ('1 ' || period)::interval) into v_until
  from tavrin.api_usage
  where user_id = p_user and (
    requests + p_requests > max_requests
    or bytes + p_bytes > max_bytes
    or snapshots + p_snapshots > max_snapshots
  );
  if v_until is not null then
    return greatest(1, ceil(extract(epoch from v_until - now())));
  end if;
  update tavrin.api_usage
  set requests = requests + p_requests, bytes = bytes + p_bytes, snapshots = snapshots + p_snapshots
  where user_id = p_user;
  return null;
end $$;

create function tavrin.digest_of(p_request json) returns text
language sql immutable set search_path = '' as $$
  select encode(sha256(convert_to(p_request::jsonb::text, 'UTF8')), 'hex')
$$;

-- Reads the records of a list. Without statistics, the database expects only a few and would
-- compare each record with each id, so nested loops are switched off.
create function tavrin.read_records(p_user uuid, p_key text)
returns table (id text, record json, place bigint)
language sql stable set search_path = '' set enable_nestloop = off as $$
  select list.id, records.record, list.place
  from tavrin.document_values as stored, unnest(stored.ids) with ordinality as list (id, place)
    join tavrin.document_records as records
      on records.user_id = p_user and records.key = p_key and records.id = list.id
  where stored.user_id = p_user and stored.key = p_key
  union all
  select records.*
  from tavrin.document_values as stored, tavrin.records_of(p_key, stored.value) as records
  where stored.user_id = p_user and stored.key = p_key and stored.ids is null
$$;

-- The order of a task. If it has none, its place in the list counts.
create function tavrin.order_of(p_task json, p_place bigint) returns numeric
language sql immutable set search_path = '' as $$
  select case json_typeof(p_task -> 'order')
    when 'number' then (p_task ->> 'order')::numeric else p_place - 1
  end
$$;

-- Times are stored as numbers or texts. This writes all of them as texts of one form, which sort
-- correctly. A cast would fail for some of them.
create function tavrin.sortable_time(p_time text) returns text
language sql immutable set search_path = '' as $$
  select case
    when p_time ~ '^\d{9,15}(\.\d+)?$' then
      to_char(to_timestamp(p_time::numeric / 1000) at time zone 'UTC', 'YYYY-MM-DD"T"HH24:MI:SS.MS"Z"')
    else coalesce(p_time, '')
  end collate "C"
$$;

-- Whether any text that a user sees in the record contains the words.
create function tavrin.has_text(p_record json, p_words text) returns boolean
language sql immutable set search_path = '' as $$
  -- The stored text as a whole is searched first. This is fast, and excludes most records.
  select p_words is null or strpos(
    lower(p_record::text), left(substr(to_json(lower(p_words))::text, 2), -1)
  ) > 0 and exists (
    select from jsonb_path_query(
      p_record::jsonb,
      '$.** ? (@.type() == "object").keyvalue() ? (
        @.key == "text" || @.key == "content" || @.key == "title" || @.key == "note"
      ).value ? (@.type() == "string" && !(@ starts with "data:"))'
    ) as found (value)
    where strpos(lower(value #>> '{}'), lower(p_words)) > 0
  )
$$;

-- Replaces pictures within a card by short texts, or with `p_back` these texts by the pictures. A
-- picture is far longer than all else, so a few of them would use up the limit of a day.
create function tavrin.swap_pictures(p_value json, p_card json, p_back boolean default false)
returns json language plpgsql immutable set search_path = '' as $$
declare
  v_text text := p_value::text;
  v_picture text;
  v_sign text;
begin
  for v_picture, v_sign in
    select distinct picture[1], '"data:,' || encode(sha256(convert_to(picture[1], 'UTF8')), 'hex') || '"'
    from regexp_matches(p_card::text, '"data:image/[^"\\]+"', 'g') as picture
    where length(picture[1]) > 1000
  loop
    v_text := case when p_back
      then replace(v_text, v_sign, v_picture) else replace(v_text, v_picture, v_sign)
    end;
  end loop;
  return v_text;
end $$;

create function tavrin.api_list_tasks(p_user uuid, p_input json) returns json
language sql stable set search_path = '' as $$
  with found as materialized (
    select
      lists.place as list, key, record, records.place, tavrin.order_of(record, records.place) as rank
    from json_array_elements_text(p_input -> 'lists') with ordinality as lists (key, place),
      tavrin.read_records(p_user, key) as records
    where json_typeof(record) = 'object'
      and (p_input ->> 'done' is null or p_input ->> 'done' = coalesce(record ->> 'done', 'false'))
      and (
        p_input ->> 'partition' is null
        or p_input ->> 'partition' = case
          when record ->> 'partition' in ('all', 'brain-dump-secondary') then record ->> 'partition'
          else 'brain-dump-primary'
        end
      )
  ),
  page as (
    select row_number() over (order by list, rank, place) as place, key, record
    from found
    order by place
    limit (p_input ->> 'limit')::integer offset (p_input ->> 'offset')::integer
  )
  select json_build_object(
    'total', (select count(*) from found),
    'found', coalesce(json_agg(json_build_array(key, record) order by place), '[]')
  )
  from page
$$;

create function tavrin.tab_names(p_user uuid, p_key text) returns text[]
language sql stable set search_path = '' as $$
  select coalesce(array_agg(coalesce(tab ->> 'name', tab #>> '{}') order by place), '{}')
  from tavrin.document_values, json_array_elements(
    case 'array' when json_typeof(value) then value when json_typeof(value -> 'tabs') then value -> 'tabs'
      else '[]'
    end
  ) with ordinality as tabs (tab, place)
  where user_id = p_user and key = p_key
$$;

-- A card with the fields that a list shows, and with shortened texts.
create function tavrin.shorten_card(p_card json, p_length integer) returns jsonb
language sql immutable set search_path = '' as $$
  select
    p_card::jsonb - array['_boardSync', 'content', 'thoughts', 'note']
    || jsonb_build_object(
      'content', left(p_card ->> 'content', p_length),
      'contentTruncated', length(p_card ->> 'content') > p_length or p_card ->> 'content' like 'data:,%',
      'note', left(p_card ->> 'note', p_length),
      'thoughts', coalesce(jsonb_agg(
        thought::jsonb - 'images' || jsonb_build_object('content', left(thought ->> 'content', p_length))
      ) filter (where thought ->> 'content' is not null), '[]'),
      'detailsTruncated', coalesce(bool_or(length(thought ->> 'content') > p_length), false)
        or coalesce(length(p_card ->> 'note') > p_length, false)
    )
  from json_array_elements(
    case json_typeof(p_card -> 'thoughts') when 'array' then p_card -> 'thoughts' else '[]' end
  ) as thought
$$;

create function tavrin.api_list_board(p_user uuid, p_input json) returns json
language sql stable set search_path = '' as $$
  with tabs as (
    select
      tavrin.tab_names(p_user, 'nefo-pasteboard-tabs') as names,
      tavrin.tab_names(p_user, 'nefo-pasteboard-archived-tabs') as archived
  ),
  found as materialized (
    select record, place, tavrin.sortable_time(coalesce(record ->> 'createdAt', id)) as created_at
    from tabs, tavrin.read_records(p_user, 'nefo-pasteboard'), coalesce(
      case when record -> 'partition' is null then record ->> 'tab' else record ->> 'partition' end, ''
    ) as tab
    where json_typeof(record) = 'object'
      and coalesce(record ->> 'archivedAt', '') = '' and tab <> all (archived)
      and (p_input ->> 'tab' is null or p_input ->> 'tab' = tab)
      and (
        p_input ->> 'since' is null
        or p_input ->> 'since'
          <= tavrin.sortable_time(coalesce(record ->> 'updatedAt', record ->> 'createdAt'))
      )
      and tavrin.has_text(record, p_input ->> 'query')
  ),
  page as (
    select
      record,
      row_number() over (
        order by case when p_input ->> 'sort' = 'recent' then created_at end desc nulls last, place
      ) as place
    from found
    order by place
    limit (p_input ->> 'limit')::integer
  )
  select json_build_object(
    'tabs', (
      select coalesce(json_agg(name order by place), '[]')
      from tabs, unnest(names) with ordinality as shown (name, place)
      where name <> all (archived)
    ),
    'total', (select count(*) from found),
    'items', (
      select coalesce(
        jsonb_agg(
          tavrin.shorten_card(
            tavrin.swap_pictures(record, record), (p_input ->> 'contentLimit')::integer
          )
          order by place
        ),
        '[]'
      )
      from page
    )
  )
$$;

-- Searches open tasks first, then cards, then archived and cancelled tasks.
create function tavrin.api_search(p_user uuid, p_input json) returns json
language sql stable set search_path = '' as $$
  with found as (
    select lists.place as list, key, record, records.place
    from unnest(array['nefo-tasks', 'nefo-pasteboard', 'nefo-archived-tasks', 'nefo-cancelled-tasks'])
        with ordinality as lists (key, place),
      tavrin.read_records(p_user, key) as records
    where json_typeof(record) = 'object' and tavrin.has_text(record, p_input ->> 'query')
    order by list, records.place
    limit (p_input ->> 'limit')::integer
  )
  select coalesce(json_agg(json_build_array(
    key,
    case key
      when 'nefo-pasteboard' then tavrin.shorten_card(tavrin.swap_pictures(record, record), 500)::json
      else record
    end
  ) order by list, place), '[]')
  from found
$$;

-- The open tasks that are due until a day, the latest first. Days are compared as they are written,
-- so the caller has to check times with a time zone again.
create function tavrin.api_today(p_user uuid, p_input json) returns json
language sql stable set search_path = '' as $$
  select json_build_object(
    'due', (
      select coalesce(jsonb_agg(
        record::jsonb - array[
          'colorClass', 'sizeClass', 'rotation', 'orderUpdatedAt', 'lifecycleEvents', 'previousTaskIds'
        ]
        order by due desc, place
      ), '[]')
      from (
        select record, place, due
        from tavrin.read_records(p_user, 'nefo-tasks'),
          replace(left(record ->> 'dueDate', 10), '/', '-') as due
        where coalesce(record ->> 'done', 'false') <> 'true' and due <= p_input ->> 'until'
        order by due desc, place
        limit 100
      ) as latest
    ),
    'board', tavrin.api_list_board(p_user, '{ "limit": 5, "sort": "recent", "contentLimit": 500 }'),
    'cycle', (select value from tavrin.document_values where user_id = p_user and key = 'nefo-cycle')
  )
$$;

create function tavrin.api_snapshot(p_user uuid, p_input json) returns json
language sql stable set search_path = '' as $$
  select coalesce(json_object_agg(key, tavrin.read_value(stored)), '{}')
  from tavrin.document_values as stored
  where user_id = p_user
    and key in (select json_array_elements_text(p_input -> 'keys'))
    and (stored.ids is not null or coalesce(json_typeof(stored.value), 'null') <> 'null')
$$;

create function tavrin.api_find_image(p_user uuid, p_input json) returns json
language sql stable set search_path = '' as $$
  select json_build_object('path', name)
  from tavrin.read_records(p_user, 'nefo-pasteboard') as cards, storage.objects
  where cards.id = p_input ->> 'id' and bucket_id = 'user-uploads-metered'
    and name = record ->> 'content' and name like p_user || '/%'
$$;

-- The former answer if the request was answered before, or else everything that a change needs to
-- know.
create function tavrin.api_begin_write(p_user uuid, p_input json) returns json
language sql stable set search_path = '' as $$
  select coalesce(
    (
      select json_build_object('known', json_build_object(
        'answer', case digest when tavrin.digest_of(p_input -> 'request') then answer end
      ))
      from tavrin.api_answers
      where user_id = p_user and request_id = p_input ->> 'requestId'
        and answered_at > now() - interval '7 days'
    ),
    json_build_object(
      'version', (select version from tavrin.documents where user_id = p_user),
      'found', (
        select json_build_object('place', place, 'record', tavrin.swap_pictures(record, record))
        from tavrin.read_records(p_user, p_input ->> 'list')
        where id = p_input ->> 'id' order by place limit 1
      ),
      'deletedAt', (
        select json_object_agg(split_part(id, ' ', 1), record)
        from tavrin.read_records(p_user, 'nefo-deleted-ids')
        where substr(id, strpos(id, ' ') + 1) = p_input ->> 'id'
      ),
      'last', (
        select json_build_object(
          'count', count(*),
          'order', max(tavrin.order_of(record, place))
        )
        from tavrin.read_records(p_user, p_input ->> 'list') where p_input ->> 'id' is null
      ),
      'values', (
        select json_object_agg(key, value)
        from tavrin.document_values
        where user_id = p_user and key in ('nefo-pasteboard-tabs', 'nefo-pasteboard-archived-tabs')
          and p_input ->> 'list' = 'nefo-pasteboard'
      )
    )
  )
$$;

create function public.call_task_api(p_digest text, p_operation text, p_input json default '{}')
returns json language plpgsql security definer set search_path = '' as $$
declare
  c_reserved constant integer := 2048;
  c_weight constant integer := 6;
  v_user uuid := (select user_id from tavrin.api_keys where digest = p_digest);
  v_is_snapshot boolean := p_operation = 'snapshot';
  -- If a change begins again because another one came first, that is no further request of the
  -- client.
  v_is_paid boolean := coalesce((p_input ->> 'isPaid')::boolean, false);
  v_most bigint := case when v_is_snapshot then 1048576 else 262144 end;
  v_answer json;
  v_size bigint;
  v_wait integer;
begin
  if v_user is null then
    return json_build_object('status', 401, 'error', 'invalid_key');
  end if;
  if not v_is_paid then
    v_wait := tavrin.charge(v_user, 1, c_reserved, v_is_snapshot::integer);
  end if;
  if v_wait is null and p_operation <> 'greet' then
    if not exists (select from tavrin.documents where user_id = v_user) then
      return json_build_object('status', 409, 'error', 'cloud_data_missing');
    end if;
    -- An answer that exceeds the limit of a whole day could never be sent.
    select least(v_most, max_bytes / c_weight) into v_most
    from tavrin.api_usage where user_id = v_user and period = 'day';
    if v_is_snapshot and v_most < (
      select sum(size) from tavrin.document_values
      where user_id = v_user and key in (select json_array_elements_text(p_input -> 'keys'))
    ) then
      return json_build_object('status', 413, 'error', 'response_too_large');
    end if;

    v_answer := case p_operation
      when 'list_tasks' then tavrin.api_list_tasks(v_user, p_input)
      when 'list_board' then tavrin.api_list_board(v_user, p_input)
      when 'search' then tavrin.api_search(v_user, p_input)
      when 'today' then tavrin.api_today(v_user, p_input)
      when 'snapshot' then tavrin.api_snapshot(v_user, p_input)
      when 'find_image' then tavrin.api_find_image(v_user, p_input)
      when 'begin_write' then tavrin.api_begin_write(v_user, p_input)
    end;
    v_size := octet_length(v_answer::text);
    if v_size > v_most then
      return json_build_object('status', 413, 'error', 'response_too_large');
    end if;
    if not v_is_paid then
      v_wait := tavrin.charge(v_user, 0, greatest(0, v_size * c_weight - c_reserved));
    end if;
  end if;
  if v_wait is not null then
    return json_build_object('status', 429, 'error', 'limit_reached', 'retryAfter', v_wait);
  end if;
  return json_build_object(
    'answer', v_answer,
    'exportedAt', (select version from tavrin.documents where user_id = v_user)
  );
end $$;

-- Charges an account for the download of a picture. That counts twice: from the file store to the
-- function, and from there to the client.
create function public.pay_task_api_image(p_path text) returns json
language plpgsql security definer set search_path = '' as $$
declare
  v_bytes bigint;
  v_wait integer;
begin
  select 2 * (metadata ->> 'size')::bigint + octet_length(metadata::text) into v_bytes
  from storage.objects where bucket_id = 'user-uploads-metered' and name = p_path;
  if v_bytes is null then
    return json_build_object('status', 404, 'error', 'image_not_found');
  end if;
  v_wait := tavrin.charge(split_part(p_path, '/', 1)::uuid, 1, v_bytes);
  return case when v_wait is null then '{}'
    else json_build_object('status', 429, 'error', 'limit_reached', 'retryAfter', v_wait)
  end;
end $$;

-- Stores a change and its answer, unless anything else has changed since it was begun. Each entry
-- in `lists` is a place and its new record, or null to remove the record at this place.
create function public.finish_task_api_write(p_digest text, p_version text, p_change json) returns json
language plpgsql security definer set search_path = '' as $$
declare
  v_user uuid := (select user_id from tavrin.api_keys where digest = p_digest);
  v_version text;
  v_wait integer;
  v_lists json;
  v_key text;
  v_value json;
begin
  select version into v_version from tavrin.documents where user_id = v_user for update;
  if v_version is distinct from p_version then
    return '{ "isStored": false }';
  end if;
  if octet_length(p_change ->> 'answer') > 262144 then
    return json_build_object('status', 413, 'error', 'response_too_large');
  end if;
  v_wait := tavrin.charge(v_user, 0, 6 * octet_length(p_change ->> 'answer'));
  if v_wait is not null then
    return json_build_object('status', 429, 'error', 'limit_reached', 'retryAfter', v_wait);
  end if;
  delete from tavrin.api_answers
  where user_id = v_user and answered_at <= now() - interval '7 days';
  insert into tavrin.api_answers values (
    v_user, p_change ->> 'requestId', tavrin.digest_of(p_change -> 'request'), p_change -> 'answer'
  );

  v_lists := tavrin.swap_pictures(
    p_change -> 'lists',
    (
      select record from tavrin.read_records(v_user, 'nefo-pasteboard')
      where id = p_change #>> '{request,id}' and p_change #> '{lists,nefo-pasteboard}' is not null
      order by place limit 1
    ),
    true
  );

  v_version := tavrin.next_version(p_version);
  -- The marks of deletions come first, since `store_value` needs them to tell deleted records from
  -- lost ones.
  perform tavrin.store_value(v_user, 'nefo-deleted-ids', json_object_agg(list, marks), v_version)
  from (
    select split_part(id, ' ', 1) as list, json_object_agg(substr(id, strpos(id, ' ') + 1), mark) as marks
    from (
      select id, coalesce(given.record, stored.record) as mark
      from tavrin.read_records(v_user, 'nefo-deleted-ids') as stored
        full join tavrin.records_of('nefo-deleted-ids', p_change -> 'deletedAt') as given using (id)
    ) as marks
    where json_typeof(mark) <> 'null'
    group by 1
  ) as lists
  having count(*) > 0;
  for v_key, v_value in select * from json_each(v_lists) loop
    perform tavrin.store_value(v_user, v_key, coalesce(json_agg(record order by place), '[]'), v_version)
    from (
      select place, coalesce(change -> 1, record) as record
      from (
        select place::numeric, record
        from tavrin.read_records(v_user, v_key) as stored
        -- A record that comes back to a list replaces an older copy of it there.
        where not exists (
          select from json_array_elements(v_value) as change
          where change #>> '{1,id}' = stored.id and (change ->> 0)::numeric <> stored.place
        )
      ) as stored
        full join (
          select (change ->> 0)::numeric as place, change from json_array_elements(v_value) as change
        ) as changes using (place)
    ) as records
    where json_typeof(record) <> 'null';
  end loop;
  for v_key, v_value in select * from json_each(p_change -> 'values') loop
    perform tavrin.store_value(v_user, v_key, v_value, v_version);
  end loop;
  if tavrin.is_too_large(v_user) then
    perform tavrin.refuse(413, 'sync_data_too_large');
  end if;

  -- No device knows this version, so each has to merge it before it may send changes.
  update tavrin.documents
  set version = v_version, seen_by = array['00000000-0000-0000-0000-000000000000'::uuid], base = p_version
  where user_id = v_user;
  return '{ "isStored": true }';
end $$;

revoke execute on all functions in schema tavrin from public;
grant execute on function tavrin.is_own_image to authenticated;
revoke execute on function
  public.call_task_api, public.finish_task_api_write, public.pay_task_api_image
from public, anon, authenticated;
grant execute on function
  public.call_task_api, public.finish_task_api_write, public.pay_task_api_image
to service_role;
