/*
 * Lays out the system's settings in four tabbed sections fed by a single query. The readers turn
 * each raw setting into a value, or into undefined if it can't be read. StoredSetting receives
 * that value with the raw form, a substitute and a way to retry, and its child function builds the
 * editing card from the value it is given.
 */
import { useState } from 'react';
import { isMaintenanceOn } from '@/core/system/settingRules';
import { useTranslation } from '@/core/texts';
import { QueryFallback } from '@/ui/ListState';
import { Tabs } from '@/ui/Tabs';
import { readLastLegalDocs, useSettings } from '../data/settings';
import { NO_LINKS, readLegalDocs, readLinks, readMinVersion } from '../rules/settings';
import { ChangelogCard } from './ChangelogCard';
import { LegalCard } from './LegalCard';
import { LinksCard } from './LinksCard';
import { MinVersionCard } from './MinVersionCard';
import { ModulesSection } from './ModulesSection';
import { PinCard } from './PinCard';
import { StoredSetting } from './StoredSetting';

/**
 * The values serve three times: as tab, as key of the content below and as the end of a text key.
 * A new section needs all three.
 */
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
  // The hooks stand above this return, since React needs the same ones on every render. Testing
  // for data, not for an error, keeps the cards and their unsaved texts mounted while the query
  // still holds data.
  if (!query.data) return <QueryFallback query={query} />;

  const { modules, settings } = query.data;
  // Read once for two uses: as the value to edit and, when undefined, as the flag that tells
  // LegalCard that its texts are a substitute.
  const legalDocs = readLegalDocs(settings);
  const retry = () => void query.refetch();
  // Every section is built on each render, not just the chosen one, because all of them are
  // mounted below.
  const content = {
    modules: <ModulesSection modules={modules} isLocked={isMaintenanceOn(settings)} />,
    links: (
      <StoredSetting
        value={readLinks(settings)}
        raw={settings.dynamic_links}
        substitute={() => NO_LINKS}
        onRetry={retry}
      >
        {(links) => <LinksCard stored={links} />}
      </StoredSetting>
    ),
    releases: (
      <>
        <StoredSetting
          value={readMinVersion(settings)}
          raw={settings.app_versions}
          substitute={() => ''}
          onRetry={retry}
        >
          {(version) => <MinVersionCard stored={version} />}
        </StoredSetting>
        <ChangelogCard />
      </>
    ),
    legal: (
      <>
        <PinCard />
        <StoredSetting
          value={legalDocs}
          raw={settings.legal_docs}
          substitute={readLastLegalDocs}
          onRetry={retry}
        >
          {(docs) => <LegalCard stored={docs} isUnreadable={!legalDocs} />}
        </StoredSetting>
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
