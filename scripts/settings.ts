import { resolve } from 'node:path';
import { createMessaging } from '../services/api/messaging.ts';
import { UNUSABLE_DATA } from '../services/database/unusable.ts';
import { createSmtpMailer } from '../services/mailbox/mailer.ts';
import type { Services, ServicesOptions } from '../services/server.ts';

/** Read before the client is built, because it may end meanwhile. */
const shell = process.ppid;
const { PORT, HOST, DATA_DIR, SITE_URL, APP_URLS, PROXIES } = process.env;

function end(message: string): never {
  console.error(message);
  process.exit(1);
}

export function requiredSetting(name: string): string {
  const value = process.env[name]?.trim();
  return value || end(`The setting ${name} is missing: the README says what it holds.`);
}

/** Mail and push, as far as they are set. A setting that can't work ends the start. */
export function readOutlets(): Pick<ServicesOptions, 'mailer' | 'messaging'> {
  const { SMTP_URL, PUSH_ACCOUNT_FILE } = process.env;
  try {
    if (SMTP_URL && !(/^smtps?:\/\//.test(SMTP_URL) && URL.canParse(SMTP_URL))) {
      throw new Error('SMTP_URL must look like smtps://name:password@mail.example.org.');
    }
    return {
      mailer: SMTP_URL ? createSmtpMailer(SMTP_URL, requiredSetting('MAIL_FROM')) : undefined,
      messaging: PUSH_ACCOUNT_FILE ? createMessaging(PUSH_ACCOUNT_FILE) : undefined,
    };
  } catch (error) {
    end((error as Error).message);
  }
}

const appUrls = APP_URLS?.split(',').filter(Boolean);

if (SITE_URL && !(/^https?:\/\//.test(SITE_URL) && URL.canParse(SITE_URL))) {
  end('SITE_URL must look like https://your.site.');
}
if (appUrls?.some((url) => !URL.canParse(url))) {
  end('APP_URLS must hold addresses such as corvelle://app.');
}
if (PROXIES && !/^\d+$/.test(PROXIES)) end('PROXIES must be a number, such as 1.');

export const settings = {
  port: Number(PORT || 4310),
  host: HOST || '127.0.0.1',
  dataDir: DATA_DIR || '.data',
  siteUrl: SITE_URL || undefined,
  appUrls,
  proxies: Number(PROXIES || 0),
} satisfies ServicesOptions;

/** One sentence for what a person can mend, the whole story for everything else. */
export function explain(error: unknown): never {
  const { code, message, path, syscall } = error as NodeJS.ErrnoException;
  if (code === 'EADDRINUSE') {
    end(`Port ${settings.port} is taken: choose another, as in PORT=4311 npm start.`);
  }
  if (code === 'EACCES' && syscall === 'listen') {
    end(
      `This account may not open port ${settings.port}: choose another, as in PORT=4311 npm start.`,
    );
  }
  if (code === 'ERR_SOCKET_BAD_PORT') end('PORT must be a number from 1 to 65535.');
  if (code === 'ENOTFOUND' || code === 'EADDRNOTAVAIL') {
    end('HOST must be an address of this machine, or 0.0.0.0 for all of them.');
  }
  if (path && resolve(path).startsWith(resolve(settings.dataDir))) {
    end(`DATA_DIR must be a folder in which Corvelle can write (${message}).`);
  }
  if (code === UNUSABLE_DATA) end(message);
  console.error(error);
  process.exit(1);
}

/** Ends in order when Ctrl-C comes; a second one doesn't wait. */
export function stopOnSignal(services: Pick<Services, 'stop'>): void {
  let isStopping = false;
  const stop = async () => {
    if (isStopping) process.exit(1);
    isStopping = true;
    await services.stop();
    process.exit(0);
  };
  process.on('SIGINT', stop);
  process.on('SIGTERM', stop);
  // npm passes a signal on to the shell between us, which ends without telling anybody.
  const watch = () => process.ppid !== shell && !isStopping && stop();
  if (process.env.npm_lifecycle_event) setInterval(watch, 500).unref();
}
