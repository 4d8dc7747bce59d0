/*
 * Lists the settings pages of the modules, gathered from their route files when this code loads. A
 * route appears only if it declares a settingsRow.
 */
import 'virtual:route-icons';
import { useNavigate } from 'react-router';
import { useTranslation } from '@/core/texts';
import type { PageRoute } from '@/shell/pageRoute';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';

const folders = import.meta.glob<PageRoute[]>('../../../modules/*/routes.ts', {
  eager: true,
  import: 'default',
});

/**
 * Rows follow their order value across all modules: 20 from one folder comes after 10 from
 * another.
 */
const modules = Object.values(folders)
  .flat()
  .flatMap(({ path, settingsRow }) => (settingsRow ? { path, ...settingsRow } : []))
  .sort((a, b) => a.order - b.order);

export function ModulesSection() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  return (
    <SettingsCard title={t('settings.modulesConfig')}>
      {modules.map(({ label, icon, path }) => (
        <SettingsRow key={path} icon={icon} title={t(label)} onPress={() => navigate(path)} />
      ))}
    </SettingsCard>
  );
}
