import { useState } from 'react';
import { isMaintenanceOn } from '@/core/system/settingRules';
import { useTranslation } from '@/core/texts';
import { QueryFallback } from '@/ui/ListState';
import { QueryError } from '@/ui/QueryError';
import { Tabs } from '@/ui/Tabs';
import { useSettings } from '../data/settings';
import { readLegalDocs, readLinks, readMinVersion } from '../rules/settings';
import { ChangelogCard } from './ChangelogCard';
import { LegalCard } from './LegalCard';
import { LinksCard } from './LinksCard';
import { MinVersionCard } from './MinVersionCard';
import { ModulesSection } from './ModulesSection';
import { PinCard } from './PinCard';

const SECTIONS = [
  { value: 'modules', icon: 'extension' },
  { value: 'links', icon: 'link' },
  { value: 'releases', icon: 'rocket_launch' },
  { value: 'legal', icon: 'security' },
] as const;

export default function AdminSettingsTab() {
  const { t } = useTranslation();
  const query = useSettings();
  const [chosen, choose] = useState<(typeof SECTIONS)[number]['value']>('modules');
  if (!query.data) return <QueryFallback query={query} />;

  const { modules, settings } = query.data;
  const links = readLinks(settings);
  const minVersion = readMinVersion(settings);
  const legalDocs = readLegalDocs(settings);
  const unreadable = (
    <div className="control-card">
      <QueryError
        message={t('adminPage.settings.unreadable')}
        onRetry={() => void query.refetch()}
      />
    </div>
  );
  const content = {
    modules: <ModulesSection modules={modules} isLocked={isMaintenanceOn(settings)} />,
    links: links ? <LinksCard stored={links} /> : unreadable,
    releases: (
      <>
        {minVersion === undefined ? unreadable : <MinVersionCard stored={minVersion} />}
        <ChangelogCard />
      </>
    ),
    legal: (
      <>
        <PinCard />
        {legalDocs ? <LegalCard stored={legalDocs} /> : unreadable}
      </>
    ),
  };

  return (
    <Tabs
      label={t('admin.settings.title')}
      tabs={SECTIONS.map((tab) => ({ ...tab, label: t(`adminPage.settings.${tab.value}`) }))}
      value={chosen}
      onChange={choose}
    >
      <h2 className="sr-only">{t('admin.settings.title')}</h2>
      {/* All stay mounted, so that unsaved texts survive a look at another section. */}
      {SECTIONS.map(({ value }) => (
        <div key={value} hidden={value !== chosen} className="mt-4 animate-rise-in space-y-3">
          {content[value]}
        </div>
      ))}
    </Tabs>
  );
}
