import type { ReactNode } from 'react';
import { SettingsRow } from './SettingsCard';
import { Toggle } from './Toggle';

interface SettingsSwitchProps {
  icon?: string;
  title: string;
  description?: ReactNode;
  checked: boolean;
  onChange: (checked: boolean) => void;
}

/** A row of a `SettingsCard` that is switched on and off wherever it is pressed. */
export function SettingsSwitch({ checked, onChange, ...row }: SettingsSwitchProps) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the switch within is one
    <label className="block cursor-pointer transition-colors hover:bg-surface-container">
      <SettingsRow {...row}>
        <Toggle checked={checked} onChange={onChange} ariaLabel={row.title} />
      </SettingsRow>
    </label>
  );
}
