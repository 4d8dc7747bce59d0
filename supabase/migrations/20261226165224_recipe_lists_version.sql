-- Drawn by the device with each "new_lists", which can't be read back. After a lost answer it tells
-- the device's own edit from another device's.
alter table public.recipes add column lists_version uuid;
