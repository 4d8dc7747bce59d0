-- The caller's network address as the nearest server saw it. Earlier entries of the forwarding
-- header are the caller's own words. With IPv6 one customer has a whole /64 network.
create or replace function private.caller_address() returns text
language sql stable set search_path = '' as $$
  select case
    -- An IPv4 address may be written as ::ffff:192.0.2.1.
    when address like '%:%' and address not like '%.%'
    then network(set_masklen(address::inet, 64))::text
    else address end
  from (
    select coalesce(
      headers ->> 'cf-connecting-ip',
      headers ->> 'x-real-ip',
      substring(headers ->> 'x-forwarded-for' from '[^, ]+$'),
      ''
    ) as address
    from (
      select nullif(current_setting('request.headers', true), '')::jsonb as headers
    ) request
  ) caller
$$;
