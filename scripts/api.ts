import { startApi } from '../services/api/standalone.ts';
import { explain, readOutlets, requiredSetting, settings, stopOnSignal } from './settings.ts';

const platform = {
  url: requiredSetting('DATABASE_URL'),
  publicKey: requiredSetting('DATABASE_PUBLIC_KEY'),
  serviceKey: requiredSetting('DATABASE_SERVICE_KEY'),
};

const api = await startApi({ ...settings, ...readOutlets(), platform }).catch(explain);
stopOnSignal(api);
console.log(`Corvelle's API runs at ${api.url}, in front of ${platform.url}`);
