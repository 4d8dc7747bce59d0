/*
 * Edits the support contact and the download links, and saves them together after the PIN. Only
 * the fields someone has touched are held in state; the others show the stored value straight from
 * the props. A successful save empties that state, so the fields follow the stored values again.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { PillButton } from '@/ui/PillButton';
import { TextInput } from '@/ui/TextInput';
import { saveDynamicLinks } from '../data/settings';
import { useRequestPin } from '../pin/PinGate';
import type { DynamicLinks } from '../rules/settings';
import { showSuccess, useWrite } from '../shared/feedback';
import { Card } from '../shared/layout';

/**
 * Each `key` must also be a key of `DynamicLinks`, as it picks the value to edit. `file` only
 * completes the example address in the placeholder.
 */
const DOWNLOADS = [
  { key: 'android', icon: 'android', label: 'Android APK (.apk)', file: 'app.apk' },
  {
    key: 'windows',
    icon: 'desktop_windows',
    label: 'Windows PC (.exe / .msi)',
    file: 'app-setup.exe',
  },
  { key: 'mac', icon: 'laptop_mac', label: 'macOS (.dmg / .pkg)', file: 'app.dmg' },
  { key: 'linux', icon: 'terminal', label: 'Linux (.AppImage / .deb)', file: 'app.AppImage' },
] as const;

export function LinksCard({ stored }: { stored: DynamicLinks }) {
  const { t } = useTranslation();
  const requestPin = useRequestPin();
  // With `{ windows: 'x' }` the other fields still follow `stored`, even if it changes while
  // someone types.
  const [typed, setTyped] = useState<Partial<DynamicLinks>>({});
  const [write, isSaving] = useWrite('Error saving links:', t('admin.settings.linksError'));

  // The edits go out together with the values they were made over. A failure throws before the
  // reset, so what was typed remains for another try.
  async function save() {
    await saveDynamicLinks(typed, stored);
    setTyped({});
    showSuccess(t('admin.settings.linksSuccess'));
  }

  // Read-only during the save, because the reset that ends it would discard anything typed
  // meanwhile. `??` lets a cleared field stay empty: '' is kept, and only an untouched field falls
  // back to the stored link.
  const field = (key: keyof DynamicLinks) => ({
    type: 'url',
    readOnly: isSaving,
    value: typed[key] ?? stored[key],
    onChange: ({ target }: { target: HTMLInputElement }) =>
      setTyped({ ...typed, [key]: target.value }),
  });

  return (
    <Card
      icon="link"
      title={t('admin.settings.linksTitle')}
      subtitle={t('admin.settings.linksSubtitle')}
    >
      <TextInput
        label={t('admin.settings.support')}
        placeholder="mailto:soporte@example.org"
        {...field('contact')}
      />
      <div className="grid gap-4 md:grid-cols-2">
        {DOWNLOADS.map(({ key, icon, label, file }) => (
          <TextInput
            key={key}
            label={
              <span className="flex items-center gap-1.5">
                <Icon name={icon} size={18} />
                {label}
              </span>
            }
            placeholder={`https://example.org/${file}`}
            className="font-mono"
            {...field(key)}
          />
        ))}
      </div>
      <PillButton
        tone="filled"
        icon="save"
        isBusy={isSaving}
        onClick={() => requestPin(t('admin.settings.actionDynamicLinks'), () => write(save))}
      >
        {t('admin.settings.saveLinks')}
      </PillButton>
    </Card>
  );
}
