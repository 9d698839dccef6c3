-- New tasks are put on top, so a change also has to know the lowest order in the list.

-- The former answer if the request was answered before, or else everything that a change needs to
-- know.
create or replace function tavrin.api_begin_write(p_user uuid, p_input json) returns json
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
          'order', max(tavrin.order_of(record, place)),
          'firstOrder', min(tavrin.order_of(record, place))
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
