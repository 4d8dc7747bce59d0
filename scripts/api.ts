import { startApi } from '../services/api/standalone.ts';
import { explain, settings, stopOnSignal } from './settings.ts';

function required(name: string): string {
  const value = process.env[name]?.trim();
  if (value) return value;
  console.error(`${name} is missing: the README says what the API needs.`);
  process.exit(1);
}

const platform = {
  url: required('DATABASE_URL'),
  publicKey: required('DATABASE_PUBLIC_KEY'),
  serviceKey: required('DATABASE_SERVICE_KEY'),
};

const api = await startApi({ ...settings, platform }).catch(explain);
stopOnSignal(api);
console.log(`Corvelle's API runs at ${api.url}, in front of ${platform.url}`);
