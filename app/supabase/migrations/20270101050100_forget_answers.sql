-- Answers that are kept for repeated requests hold texts of the user, so they are deleted after a
-- week.
create index on tavrin.api_answers (answered_at);

create function tavrin.forget_answers() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from tavrin.api_answers
  where (user_id, request_id) in (
    select user_id, request_id from tavrin.api_answers
    where answered_at <= now() - interval '7 days'
    -- Another request may be deleting the same rows right now.
    for update skip locked
  );
  return null;
end $$;

-- Every request updates this table, so old answers are deleted whoever sends one.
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

-- If nobody sends a request for long, a nightly job deletes the answers.
do $$ begin
  create extension if not exists pg_cron;
  perform cron.schedule(
    'forget-task-api-answers', '17 3 * * *',
    $job$ delete from tavrin.api_answers where answered_at <= now() - interval '7 days' $job$
  );
exception when others then
  raise notice 'There is no nightly job: %', sqlerrm;
end $$;
