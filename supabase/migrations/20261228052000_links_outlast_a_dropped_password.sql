-- A password that is dropped, because nobody knows whose it is, leaves the links alone: whoever opens
-- one chooses the next password, and only that ends the others.
create or replace trigger end_mailed_links after update of email, encrypted_password on auth.users
  for each row when (
    old.email is distinct from new.email
    or (
      new.encrypted_password is not null
      and old.encrypted_password is distinct from new.encrypted_password
    )
  )
  execute function private.end_mailed_links();
