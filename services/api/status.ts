import type { ApiHandler } from './call.ts';

export const readStatus: ApiHandler = async ({ caller, context }) => {
  const { platform, mailer, messaging, startedAt } = context;
  const [database, migrations, mail] = await Promise.allSettled([
    caller.data.select('app_modules', { select: 'id', limit: '1' }),
    platform.asService.call<number>('count_migrations'),
    mailer?.check(),
  ]);
  return {
    db: database.status === 'fulfilled',
    firebaseConfigured: Boolean(messaging),
    // The service key works.
    webhookSecretConfigured: migrations.status === 'fulfilled',
    // Mail can be sent.
    resendWebhookConfigured: Boolean(mailer) && mail.status === 'fulfilled',
    migrationCount: migrations.status === 'fulfilled' ? migrations.value : 0,
    cacheMode: 'memory',
    uptimeMs: Date.now() - startedAt,
  };
};
