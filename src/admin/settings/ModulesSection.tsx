/*
 * Shows the switch for maintenance of the whole app and one for each module. These switches are on
 * while something is closed, the reverse of a module's `is_active`, so the module card inverts the
 * value both when reading and when writing. Both kinds render through `SwitchCard`, which asks for
 * the PIN and then runs the write its caller passed in. No state of the switches is kept here:
 * they show what the props say.
 */
import type { ReactNode } from 'react';
import type { Row } from '@/core/data/database.types';
import { useTranslation } from '@/core/texts';
import { IconTile } from '@/ui/IconTile';
import { Toggle } from '@/ui/Toggle';
import { setMaintenance, setModuleActive } from '../data/settings';
import { useRequestPin } from '../pin/PinGate';
import { getModuleVisuals } from '../rules/settings';
import { useWrite } from '../shared/feedback';
import { Card } from '../shared/layout';
import { Chip, Notice, TONES, type Tone } from '../shared/tones';

/**
 * Rows of the modules table that get no card in the grid. The match is on the exact name, so a
 * renamed row would appear among the modules.
 */
const NO_MODULES = ['Global', 'Mantenimiento Global de la App'];

interface ModulesSectionProps {
  modules: Row<'app_modules'>[];
  /**
   * True while the whole app is closed for maintenance.
   */
  isLocked: boolean;
}

export function ModulesSection({ modules, isLocked }: ModulesSectionProps) {
  const { t } = useTranslation();
  return (
    <>
      <Card
        icon="extension"
        title={t('admin.settings.modulesTitle')}
        subtitle={t('admin.settings.modulesSubtitle')}
      >
        <Notice icon="info">{t('admin.settings.modulesWarning')}</Notice>
      </Card>
      <SwitchCard
        icon={isLocked ? 'gpp_bad' : 'shield'}
        tone={isLocked ? 'error' : 'success'}
        title={t('admin.settings.maintenanceTitle')}
        badge={
          <Chip tone={isLocked ? 'error' : 'success'}>
            {t(isLocked ? 'adminPage.settings.locked' : 'adminPage.settings.operating')}
          </Chip>
        }
        text={t(isLocked ? 'admin.settings.maintenanceOn' : 'admin.settings.maintenanceOff')}
        border={isLocked ? 'border-error' : 'border-success/40'}
        switchLabel="Toggle Global Maintenance"
        closedTone="error"
        actionName={t('admin.settings.maintenanceTitle')}
        isClosed={isLocked}
        onChange={setMaintenance}
      />
      <div className="grid grid-cols-1 gap-3 md:grid-cols-2">
        {modules
          .filter(({ name }) => !NO_MODULES.includes(name))
          .map((module) => (
            <ModuleSwitchCard key={module.id} {...module} />
          ))}
      </div>
    </>
  );
}

/**
 * Turning the switch on calls `onChange(true)`, which becomes `setModuleActive(id, false)`.
 */
function ModuleSwitchCard({ id, name, is_active }: Row<'app_modules'>) {
  const { t } = useTranslation();
  // Icon and tone depend on the module's name, not on its state; the badge and the border show the
  // state.
  const { icon, tone } = getModuleVisuals(name);
  return (
    <SwitchCard
      icon={icon}
      tone={tone}
      title={name}
      badge={
        <Chip tone={is_active ? 'success' : 'warning'}>
          {t(is_active ? 'adminPage.settings.online' : 'adminPage.settings.maintenance')}
        </Chip>
      }
      text={t(is_active ? 'adminPage.settings.available' : 'adminPage.settings.inMaintenance')}
      border={is_active ? '' : 'border-warning'}
      switchLabel={`Toggle Maintenance for ${name}`}
      closedTone="warning"
      actionName={t('admin.settings.actionToggleModule', { name })}
      isClosed={!is_active}
      onChange={(isClosed) => setModuleActive(id, !isClosed)}
    />
  );
}

interface SwitchCardProps {
  icon: string;
  tone: Tone;
  title: string;
  badge: ReactNode;
  text: string;
  /**
   * Extra classes for the card's border; an empty string adds none.
   */
  border: string;
  /**
   * The accessible name of the switch. The browser tests find the switches by it, so the wording
   * matters to them.
   */
  switchLabel: string;
  /** Of the switch, which is on while something is closed. */
  closedTone: 'warning' | 'error';
  /** What the PIN dialog calls the change. */
  actionName: string;
  isClosed: boolean;
  /**
   * Gets the state wanted, not the current one. It must reject when the write fails, since that is
   * how `useWrite` learns of it.
   */
  onChange: (isClosed: boolean) => Promise<void>;
}

/**
 * Each card has its own `useWrite`, so saving one module disables only that module's switch.
 */
function SwitchCard(card: SwitchCardProps) {
  const { t } = useTranslation();
  const requestPin = useRequestPin();
  const [write, isSaving] = useWrite('Error toggling setting:', t('adminPage.failed'));
  // The switch takes its position from `isClosed`, so a cancelled PIN or a failed write leaves
  // nothing to undo. It moves once the new value arrives through the props.
  return (
    <div
      className={`control-card flex flex-wrap items-center justify-between gap-3 p-4 ${card.border}`}
    >
      <IconTile icon={card.icon} color={TONES[card.tone]} />
      <div className="max-w-full flex-1">
        <div className="flex flex-wrap items-center gap-x-2">
          <h3 className="font-semibold">{card.title}</h3>
          {card.badge}
        </div>
        <p className="text-sm text-on-surface-variant">{card.text}</p>
      </div>
      <Toggle
        ariaLabel={card.switchLabel}
        checked={card.isClosed}
        tone={card.closedTone}
        disabled={isSaving}
        onChange={(isOn) => requestPin(card.actionName, () => write(() => card.onChange(isOn)))}
      />
    </div>
  );
}
