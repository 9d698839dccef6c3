-- Whether the account with this address still has to be confirmed, so that the mail for it can be
-- sent again. Everybody may ask this, so a confirmed account gets the same answer as an unknown
-- address.
create function public.is_user_unverified(p_email text) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (
    select from auth.users where email = lower(p_email) and email_confirmed_at is null
  )
$$;
