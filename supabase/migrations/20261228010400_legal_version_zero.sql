-- A stored version 0 counts as 1, as it does in the console: it would never be the one before the next.
create or replace function private.legal_version() returns integer
language sql stable set search_path = '' as $$
  select coalesce(
    nullif(
      nullif(substring(private.read_setting('legal_docs') ->> 'version' from '^\d{1,9}'), '')::integer,
      0
    ),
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
