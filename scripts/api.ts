/*
 * Starts the API in front of a database project whose address and keys must be set, and stops it
 * on a signal. Missing or malformed settings end the script before anything starts.
 */
import { startApi } from '../services/api/standalone.ts';
import { explain, readOutlets, requiredSetting, settings, stopOnSignal } from './settings.ts';

const platform = {
  url: requiredSetting('DATABASE_URL'),
  publicKey: requiredSetting('DATABASE_PUBLIC_KEY'),
  serviceKey: requiredSetting('DATABASE_SERVICE_KEY'),
};

if (!/^https?:\/\//.test(platform.url)) {
  console.error('DATABASE_URL must be the https:// address of the project.');
  process.exit(1);
}

const api = await startApi({ ...settings, ...readOutlets(), platform }).catch(explain);
stopOnSignal(api);
console.log(`Corvelle's API runs at ${api.url}, in front of ${platform.url}`);
