update public.app_modules set is_active = true where id = 'projects';
