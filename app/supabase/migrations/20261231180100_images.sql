-- The board's private images: 2 MiB each and 50 MiB for an account, in a folder that bears the user's id.
insert into storage.buckets (id, name, public, file_size_limit, allowed_mime_types)
values (
  'user-uploads-metered', 'user-uploads-metered', false, 2097152,
  array[
    'image/png', 'image/jpeg', 'image/webp', 'image/gif', 'image/bmp', 'image/avif', 'image/heic',
    'image/heif'
  ]
);

create function tavrin.is_own_image(p_bucket text, p_name text) returns boolean
language sql stable set search_path = '' as $$
  select p_bucket = 'user-uploads-metered' and p_name ~* (
    '^' || auth.uid() || '/[0-9a-f-]{36}\.(png|jpg|jpeg|webp|gif|bmp|avif|heic|heif)$'
  )
$$;

create function public.get_image_usage() returns bigint
language sql stable security definer set search_path = '' as $$
  select coalesce(sum((metadata ->> 'size')::bigint), 0)
  from storage.objects
  where bucket_id = 'user-uploads-metered' and name like auth.uid() || '/%'
$$;

create policy "Users see their own images" on storage.objects for select to authenticated
using (tavrin.is_own_image(bucket_id, name));

create policy "Users delete their own images" on storage.objects for delete to authenticated
using (tavrin.is_own_image(bucket_id, name));

-- The file service checks this before it stores a file. Some of its versions don't know the size by
-- then.
create policy "Users store images up to their quota" on storage.objects for insert to authenticated
with check (
  tavrin.is_own_image(bucket_id, name)
  and (select public.get_image_usage())
    + coalesce((metadata ->> 'size')::bigint, (metadata ->> 'contentLength')::bigint, 1) <= 52428800
);

revoke execute on function tavrin.is_own_image, public.get_image_usage from public, anon;
grant usage on schema tavrin to authenticated;
grant execute on function tavrin.is_own_image, public.get_image_usage to authenticated;
