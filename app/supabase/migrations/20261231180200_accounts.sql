-- Says whether somebody who wants to sign in still has to confirm the address, and gets that mail again.
-- Asked before anybody is signed in, so it tells apart only these accounts from all other addresses.
create function public.is_user_unverified(p_email text) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (
    select from auth.users where email = lower(p_email) and email_confirmed_at is null
  )
$$;
