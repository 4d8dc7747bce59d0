/*
 * Starts the services, after building the client if the present build is out of date. The mail and
 * messaging outlets are read first, then file times and settings decide whether to build, and only
 * then do the services start with the client's folder. The last lines print where the app and its
 * mails are found.
 */
import { spawnSync } from 'node:child_process';
import { existsSync, readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { startServices } from '../services/server.ts';
import { compareSettings } from './client/settings.ts';
import { explain, readOutlets, settings, stopOnSignal } from './settings.ts';

const clientDir = 'dist';
const sources = [
  'src',
  'public',
  'locales',
  'scripts/client',
  'index.html',
  'vite.config.ts',
  'package.json',
  '.env',
  '.env.local',
  '.env.production',
  '.env.production.local',
];

/**
 * A missing path counts as 0, so an absent `.env.local` doesn't force a build, while an absent
 * `dist/index.html` does.
 */
function newestChange(path: string): number {
  if (!existsSync(path)) return 0;
  const found = statSync(path);
  if (!found.isDirectory()) return found.mtimeMs;
  // The folder's own time counts too: deleting a file changes that, though no remaining file gets
  // newer.
  return Math.max(
    found.mtimeMs,
    ...readdirSync(path).map((name) => newestChange(join(path, name))),
  );
}

function buildIfNeeded(): void {
  const builtAt = newestChange(join(clientDir, 'index.html'));
  const isNew = builtAt > Math.max(...sources.map(newestChange));
  const { changed, wouldLose } = compareSettings(clientDir);
  if (isNew && !changed.length) return;
  // This only spares a build that is newer than its sources. Once a source has changed, the client
  // is built again whatever would be lost.
  if (isNew && wouldLose) {
    // Those may have been given to `npm run build` alone.
    const names = changed.join(', ');
    console.log(
      `The client was built with other values of ${names}: npm run build applies those set now.`,
    );
    return;
  }
  console.log('Building the client, which takes a moment.');
  const { status } = spawnSync('npm', ['run', 'build', '--silent'], { stdio: 'inherit' });
  // A build that was ended by a signal has the status null, so it counts as failed too.
  if (status === 0) return;
  console.error('The client could not be built.');
  process.exit(1);
}

const outlets = readOutlets();
buildIfNeeded();
const services = await startServices({ ...settings, ...outlets, clientDir }).catch(explain);
stopOnSignal(services);
console.log(`Corvelle runs at ${services.url}`);
// A public site's output may end up in logs that others read.
const key = settings.siteUrl ? `(see ${settings.dataDir}/mailbox-key)` : services.secrets.mailbox;
const mails = outlets.mailer ? 'leave by SMTP' : `land in ${services.url}/mailbox?key=${key}`;
console.log(`Its mails ${mails}`);
console.log('Ctrl-C ends it.');
