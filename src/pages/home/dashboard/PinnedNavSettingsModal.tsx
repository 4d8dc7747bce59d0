/*
 * Lets the user choose which modules are pinned to the navigation bar, up to PINNED_LIMIT. Ticks
 * change a local draft only; the save button writes it and closes the sheet, while closing in
 * another way drops it.
 */
import { useState } from 'react';
import { PINNED_LIMIT } from '@/core/preferences/document';
import type { ModuleId } from '@/core/system/settings';
import { useTranslation } from '@/core/texts';
import { useModuleCatalog, usePinnedModules, useVisibleModules } from '@/ui/chrome/modules';
import { SaveButton } from '@/ui/SaveButton';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';
import { Sheet, type SheetProps } from '@/ui/Sheet';

export function PinnedNavSettingsModal({ onClose }: SheetProps) {
  const { t } = useTranslation();
  const { pinnedModules, updatePinnedModules } = usePinnedModules();
  const visible = useVisibleModules().map(({ id }) => id);
  // A pinned module stays listed while it is switched off, so that it can be unpinned.
  const listed = useModuleCatalog().filter(
    ({ id }) => visible.includes(id) || pinnedModules.includes(id),
  );
  // Stays undefined until the first accepted change. Up to then the ticks follow the stored pins,
  // and saving writes nothing.
  const [edited, setEdited] = useState<ModuleId[]>();
  const [isOverLimit, setOverLimit] = useState(false);
  const selection = edited ?? pinnedModules;

  const toggle = (id: ModuleId) => {
    // A newly ticked module goes to the end, so the draft keeps the order of picking.
    const next = selection.includes(id)
      ? selection.filter((other) => other !== id)
      : [...selection, id];
    // A tick beyond the limit raises the message but leaves the draft alone: with PINNED_LIMIT
    // modules selected, one more is refused and its box stays empty. The next change that fits
    // clears the message.
    setOverLimit(next.length > PINNED_LIMIT);
    if (next.length <= PINNED_LIMIT) setEdited(next);
  };
  const save = () => {
    if (edited) updatePinnedModules(edited);
    onClose();
  };

  return (
    <Sheet
      title={t('dashboardSettings.title')}
      subtitle={t('dashboardSettings.subtitle')}
      onClose={onClose}
    >
      <SettingsCard title={t('dashboardSettings.navBar')}>
        {listed.map(({ id, icon, title }) => (
          <label
            key={id}
            className="block cursor-pointer transition-colors hover:bg-surface-container"
          >
            <SettingsRow icon={icon} title={title}>
              <input
                type="checkbox"
                checked={selection.includes(id)}
                onChange={() => toggle(id)}
                className="size-5 shrink-0 cursor-pointer accent-primary"
              />
            </SettingsRow>
          </label>
        ))}
      </SettingsCard>
      <SaveButton
        onPress={save}
        error={isOverLimit ? t('dashboardSettings.pinnedLimitMsg') : undefined}
      >
        {t('common.save')} ({selection.length}/{PINNED_LIMIT})
      </SaveButton>
    </Sheet>
  );
}
