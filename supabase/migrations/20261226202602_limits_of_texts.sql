-- Texts that one caller could make so long that others have to wait, or get no answer.

-- The code that somebody typed, with a few blanks; longer ones took seconds to compare.
create or replace function private.find_totp_step(secret bytea, code text) returns bigint
language sql stable set search_path = '' as $$
  select step
  from (select floor(extract(epoch from now()) / 30)::bigint as present) clock,
    generate_series(present - 1, present + 1) as step
  where length(code) < 50 and private.totp_code(secret, step) = regexp_replace(code, '\s', '', 'g')
  order by step limit 1
$$;

create or replace function public.enable_totp(p_secret text, p_code text) returns void
language plpgsql security definer set search_path = '' as $$
declare
  -- 32 letters and what they may be grouped with. Decoding goes through the whole text for each.
  key bytea := case when length(p_secret) < 100 then private.decode_base32(p_secret) end;
  step bigint := private.find_totp_step(key, p_code);
begin
  if length(key) is distinct from 20 or step is null then
    raise exception 'The code does not belong to this secret.' using errcode = '22023';
  end if;
  -- A factor that is on already makes this fail: its key is the user's id.
  insert into public.app_user_totp (user_id, secret, last_step)
  values ((select auth.uid()), key, step);
  perform private.mark_session_verified();
end $$;
select private.protect_function('public.enable_totp(text, text)');

-- A broadcast reads everybody's tokens, a thousand at once.
delete from public.app_user_fcm_tokens where length(token) > 2000;
alter table public.app_user_fcm_tokens add check (length(token) <= 2000);

-- Each user keeps the newest: a browser gets another token now and then, and the old one stays.
create function private.drop_old_tokens() returns trigger
language plpgsql set search_path = '' as $$
begin
  delete from public.app_user_fcm_tokens where (user_id, token) in (
    select user_id, token from (
      select user_id, token,
        row_number() over (partition by user_id order by last_updated desc) as place
      from public.app_user_fcm_tokens
    ) ranked where place > 20
  );
  return null;
end $$;
create trigger drop_old_tokens after insert on public.app_user_fcm_tokens
  for each statement execute function private.drop_old_tokens();
-- Runs it for the rows that are there.
insert into public.app_user_fcm_tokens (user_id, token) select null, null where false;

-- The receiver's device reads all invitations together.
delete from public.app_collaboration_invites where length(type) > 100;
alter table public.app_collaboration_invites add check (length(type) <= 100);
