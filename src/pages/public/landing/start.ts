// The script of the prerendered start page. It loads after the page can be read.

import { readLocal } from '@/core/device/localValues';
import { registerWorker } from '@/core/offline/registerWorker';
import { writeMirrors } from '@/core/preferences/mirrors';
import { applyTheme, THEME_KEY } from '@/core/preferences/theme';
import { isMaintenanceOn } from '@/core/system/settingRules';
import { prerenderedPage } from '../../prerender/prerenderedPage';
import { bringToLife, showTheme } from './life';
import { readRows, readSettingValue } from './service';

declare global {
  /** Loads the application into the document; the build writes it into the page's head. */
  var startApp: () => void;
}

/** Maintenance and announcements are shown by the application, which is loaded only for them. */
async function isThereNews(): Promise<boolean> {
  const [maintenance, banners] = await Promise.all([
    readSettingValue('maintenance_mode'),
    readRows('app_announcements?select=id&display_type=eq.banner&is_active=eq.true&limit=1'),
  ]);
  return isMaintenanceOn(maintenance) || banners.length > 0;
}

const page = prerenderedPage();
if (page) {
  bringToLife(page, {
    changeTheme(theme) {
      writeMirrors({ theme }, null);
      applyTheme(theme);
      showTheme(page, theme);
    },
  });
  showTheme(page, readLocal(THEME_KEY) ?? 'dark');
  isThereNews().then(
    (news) => news && startApp(),
    () => {},
  );
}

// From the second visit on, the application opens from the device, with or without a connection.
void registerWorker();
