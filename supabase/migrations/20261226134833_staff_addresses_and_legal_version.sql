-- Being answered by the staff no longer opens their account rows, with the addresses they sign in
-- with. Their names come from app_user_cards.
create or replace function private.acquaintances() returns setof uuid
language plpgsql stable security definer set search_path = '' as $$
begin
  if private.session_standing() = 'open' and private.is_active() then
    return query
      select sender_id from public.app_collaboration_invites
      where receiver_id = (select auth.uid()) and status = 'pending';
  end if;
end $$;
alter policy "who invited or answered me" on public.app_users rename to "who invited me";

-- A setting that can't be read goes on from the history: starting again at 1 would ask nobody to
-- accept the next texts.
create or replace function private.legal_version() returns integer
language sql stable set search_path = '' as $$
  select coalesce(
    nullif(substring(private.read_setting('legal_docs') ->> 'version' from '^\d{1,9}'), '')::integer,
    (
      select max(version) from public.app_legal_documents
      where jsonb_typeof(private.read_setting('legal_docs')) is distinct from 'object'
        and exists (
          select from public.app_system_settings where key = 'legal_docs' and value <> 'null'
        )
    ),
    1
  )
$$;
