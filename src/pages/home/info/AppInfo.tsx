/*
 * The page about the app: its logo and version, the developer, the legal documents, the release
 * notes and the rights notice. Developer name and rights notice come from the configuration, the
 * other wording mostly from the translations. The documents open through the router, while the
 * licences are a plain text file and so use an ordinary link in a new tab, which keeps the app
 * open.
 */
import { useNavigate } from 'react-router';
import { config } from '@/core/config';
import { APP_VERSION_LABEL } from '@/core/platform';
import { useTranslation } from '@/core/texts';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';
import { SettingsHeader } from '@/ui/SettingsHeader';
import { ReleaseNotes } from './ReleaseNotes';

/**
 * One name serves three purposes: terms is the React key, picks the text appInfo.terms and leads
 * to /terms. A new document therefore needs both a translation and a route under its name.
 */
const DOCUMENTS = [
  { name: 'terms', icon: 'description' },
  { name: 'privacy', icon: 'verified_user' },
  { name: 'cookies', icon: 'cookie' },
] as const;

export default function AppInfo() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  // A rights notice that is missing or empty in the configuration gives way to the translated
  // default.
  return (
    <>
      <SettingsHeader title={t('infoHelp.appInfo')} />
      <main className="page-column flex max-w-2xl! flex-col gap-6 py-5">
        <div className="flex flex-col items-center gap-2 py-2">
          <img
            src="/icons/icon-192.png"
            alt={t('appInfo.logo')}
            className="size-24 rounded-3xl shadow-lg"
          />
          <h2 className="mt-2 text-2xl font-bold">Corvelle</h2>
          <p className="rounded-full bg-surface-container-high px-3 py-1 text-sm font-medium">
            {t('appInfo.version', { version: APP_VERSION_LABEL })}
          </p>
        </div>
        <SettingsCard>
          <SettingsRow
            icon="code"
            title={t('appInfo.developer')}
            description={config.developerName}
          />
        </SettingsCard>
        <SettingsCard title={t('appInfo.resources')}>
          {DOCUMENTS.map(({ name, icon }) => (
            <SettingsRow
              key={name}
              icon={icon}
              title={t(`appInfo.${name}`)}
              onPress={() => navigate(`/${name}`)}
            />
          ))}
        </SettingsCard>
        <ReleaseNotes />
        <p className="text-center text-sm text-on-surface-variant">
          {config.rightsNotice || t('appInfo.rights')}
          <a
            href="/licenses.txt"
            target="_blank"
            rel="noopener noreferrer"
            className="mx-auto flex min-h-11 w-fit items-center underline"
          >
            {t('appInfo.licenses')}
          </a>
        </p>
      </main>
    </>
  );
}
