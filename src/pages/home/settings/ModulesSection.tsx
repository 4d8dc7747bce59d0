import { useNavigate } from 'react-router';
import { useTranslation } from '@/core/texts';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';

const modules = [
  { label: 'settings.finance', icon: 'account_balance_wallet', path: '/settings/finance' },
] as const;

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
