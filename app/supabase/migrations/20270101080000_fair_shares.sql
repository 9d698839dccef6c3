-- No account can take up more than its share.

-- If the file service doesn't know a picture's size, it counts as the largest that is allowed.
create function tavrin.image_size(p_metadata jsonb) returns bigint
language sql immutable set search_path = '' as $$
  select coalesce(
    (p_metadata ->> 'size')::bigint, (p_metadata ->> 'contentLength')::bigint, 2097152
  )
$$;

-- The name of the folder has to match exactly, as in the sum below. With other capitals it would be
-- another folder, whose pictures nobody counts.
create or replace function tavrin.is_own_image(p_bucket text, p_name text) returns boolean
language sql stable set search_path = '' as $$
  select p_bucket = 'user-uploads-metered' and starts_with(p_name, auth.uid() || '/')
    and p_name ~* '^[^/]+/[0-9a-f-]{36}\.(png|jpg|jpeg|webp|gif|bmp|avif|heic|heif)$'
$$;

create or replace function public.get_image_usage() returns bigint
language sql stable security definer set search_path = '' as $$
  select coalesce(sum(tavrin.image_size(metadata)), 0)
  from storage.objects
  where bucket_id = 'user-uploads-metered' and starts_with(name, auth.uid() || '/')
$$;

alter policy "Users store images up to their quota" on storage.objects
with check (
  tavrin.is_own_image(bucket_id, name)
  and (select public.get_image_usage()) + tavrin.image_size(metadata) <= 52428800
);

-- Copies for long downloads take up as much space as the data itself. They are deleted when their
-- session ends, or has stopped reading them.
alter table tavrin.transfers rename column started_at to read_at;

create function tavrin.forget_transfers() returns void
language sql set search_path = '' as $$
  delete from tavrin.transfers where id in (
    select id from tavrin.transfers as copies
    where read_at < now() - interval '1 hour'
      -- When all pages were sent, only the last one may be asked for again, if it got lost.
      or complete and read_at < now() - interval '1 minute'
      or not exists (select from auth.sessions where sessions.id = copies.session_id)
    -- Another download may be deleting the same rows right now.
    for update skip locked
  )
$$;

create or replace function public.pull_sync_page(p_request jsonb, p_transfer text, p_offset bigint) returns json
language plpgsql security definer set search_path = '' as $$
declare
  c_page constant integer := 262144;
  c_most constant integer := 5;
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
    delete from tavrin.transfers where session_id = tavrin.session_id();
    perform tavrin.forget_transfers();
    v_last := (length(v_content) - 1) / c_page;
    if v_last = 0 then
      perform tavrin.mark_seen(v_user, v_version);
      return json_build_object('complete', true, 'result', v_content::json);
    end if;
    if (select count(*) >= c_most from tavrin.transfers where user_id = v_user) then
      -- After this status, the device asks again a little later.
      raise sqlstate 'PGRST' using
        message = '{ "code": "SYNC_BUSY", "message": "sync_transfer_waits" }',
        detail = '{ "status": 503, "headers": {} }';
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
  end if;
  update tavrin.transfers set read_at = now(), complete = complete or v_page.is_last
  where id = v_transfer.id;
  return json_build_object(
    'chunk', v_page.content,
    'offset', p_offset,
    'next', p_offset + 1,
    'transfer', v_transfer.id,
    'checksum', v_transfer.checksum,
    'complete', v_page.is_last
  );
end $$;

revoke execute on function tavrin.image_size, tavrin.forget_transfers from public;
grant execute on function tavrin.image_size to authenticated;
