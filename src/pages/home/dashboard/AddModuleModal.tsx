/*
 * Offers the modules that can still be put on the dashboard as pressable rows in a sheet. The
 * caller passes a list it has already narrowed and does the storing itself, so a press only
 * reports the module's id and leaves the sheet open until the caller unmounts it. An empty list
 * shows a notice in place of the card.
 */
import type { ModuleId } from '@/core/system/settings';
import { useTranslation } from '@/core/texts';
import type { ModuleEntry } from '@/ui/chrome/modules';
import { EmptyState } from '@/ui/EmptyState';
import { Icon } from '@/ui/Icon';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';
import { Sheet, type SheetProps } from '@/ui/Sheet';

interface AddModuleModalProps extends SheetProps {
  availableModules: ModuleEntry[];
  onAddModule: (id: ModuleId) => void;
}

export function AddModuleModal({ availableModules, onAddModule, onClose }: AddModuleModalProps) {
  const { t } = useTranslation();
  const describe = ({ id, description }: ModuleEntry) => {
    // Recipes and academic get a text from the dashboard's own translations; every other id falls
    // through to the description in its entry.
    if (id === 'recipes') return t('dashboard.moduleRecipesDesc');
    return id === 'academic' ? t('dashboard.moduleAcademicDesc') : description;
  };
  return (
    <Sheet
      title={t('dashboard.addModalTitle')}
      subtitle={t('dashboard.addModalSubtitle')}
      onClose={onClose}
    >
      {availableModules.length === 0 ? (
        <EmptyState icon="task_alt" title={t('dashboard.addModalEmpty')} />
      ) : (
        <SettingsCard>
          {availableModules.map((module) => (
            <SettingsRow
              key={module.id}
              icon={module.icon}
              title={module.title}
              description={describe(module)}
              onPress={() => onAddModule(module.id)}
            >
              <Icon name="add_circle" className="text-primary" />
            </SettingsRow>
          ))}
        </SettingsCard>
      )}
    </Sheet>
  );
}
