-- Answers that are kept for repeated requests hold texts of the user, and go when their week is over.
create index on tavrin.api_answers (answered_at);

create function tavrin.forget_answers() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from tavrin.api_answers
  where (user_id, request_id) in (
    select user_id, request_id from tavrin.api_answers
    where answered_at <= now() - interval '7 days'
    -- Somebody else's request may be at it.
    for update skip locked
  );
  return null;
end $$;

-- Every request is counted here, whoever sends it.
create trigger forget_answers after update on tavrin.api_usage
for each statement execute function tavrin.forget_answers();

create function tavrin.forget_answers_of_key() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from tavrin.api_answers where user_id = old.user_id;
  return null;
end $$;

create trigger forget_answers_of_key after delete on tavrin.api_keys
for each row execute function tavrin.forget_answers_of_key();

revoke execute on function tavrin.forget_answers, tavrin.forget_answers_of_key from public;

-- Where nobody asks for long, a nightly job does the same.
do $$ begin
  create extension if not exists pg_cron;
  perform cron.schedule(
    'forget-task-api-answers', '17 3 * * *',
    $job$ delete from tavrin.api_answers where answered_at <= now() - interval '7 days' $job$
  );
exception when others then
  raise notice 'There is no nightly job: %', sqlerrm;
end $$;
