import { Link } from 'react-router';
import { findModule, isModuleActive, useModules } from '@/core/system/settings';
import { useTranslation } from '@/core/texts';
import { BottomNav } from '@/ui/chrome/BottomNav';
import { type ModuleEntry, useModuleCatalog } from '@/ui/chrome/modules';
import { useNavItems } from '@/ui/chrome/navItems';
import { TopAppBar } from '@/ui/chrome/TopAppBar';
import { EmptyState } from '@/ui/EmptyState';
import { Icon } from '@/ui/Icon';
import { ListState } from '@/ui/ListState';

export default function Dashboard() {
  const { t } = useTranslation();
  const catalog = useModuleCatalog();
  const modules = useModules();
  const navItems = useNavItems();

  return (
    <>
      <TopAppBar />
      <main className="page-column py-4">
        <h1 className="sr-only">{t('dashboard.title')}</h1>
        <ListState query={modules} empty={<NoModules />}>
          {(rows) => {
            const active = catalog.filter(({ id }) => isModuleActive(findModule(rows, id)));
            return active.length > 0 ? <ModuleCards modules={active} /> : <NoModules />;
          }}
        </ListState>
      </main>
      <BottomNav customItems={navItems} hideFabCustom />
    </>
  );
}

function NoModules() {
  const { t } = useTranslation();
  return (
    <EmptyState
      icon="rocket_launch"
      title={t('dashboard.noModulesTitle')}
      description={t('dashboard.noModulesDesc')}
    />
  );
}

function ModuleCards({ modules }: { modules: ModuleEntry[] }) {
  return (
    <ul className="grid grid-cols-2 gap-3 md:grid-cols-3 lg:grid-cols-4">
      {modules.map(({ id, path, icon, title, description }) => (
        <li key={id}>
          <Link
            to={path}
            className="control-card flex h-full min-h-32 flex-col justify-between gap-4 p-4 transition hover:bg-surface-container active:scale-[0.98]"
          >
            <span className="flex size-11 items-center justify-center rounded-xl bg-primary/15 text-primary">
              <Icon name={icon} />
            </span>
            <span>
              <span className="block font-semibold">{title}</span>
              <span className="block text-sm text-on-surface-variant">{description}</span>
            </span>
          </Link>
        </li>
      ))}
    </ul>
  );
}
