/*
 * Draws the debug page as five tabs, each filled by a section of its own. The chosen tab is kept
 * here, and so are the notification tests, because the push tab and the interface tab both use
 * them. Panels that aren't chosen are hidden instead of unmounted, so a text typed in one survives
 * a change of tab; the storage panel is the exception.
 */
import { useState } from 'react';
import { Tabs } from '@/ui/Tabs';
import { TabPage } from '../shared/layout';
import { InterfaceSection } from './InterfaceSection';
import { NetworkSection } from './NetworkSection';
import { OnboardingSection } from './OnboardingSection';
import { PushSection } from './PushSection';
import { StorageSection } from './StorageSection';
import { useNotificationTests } from './useNotificationTests';

/**
 * The literal types tie the page together: `choose` takes only these values, and under strict
 * checking `content[value]` stops compiling when a tab is added here without a panel.
 */
const SECTIONS = [
  { value: 'push', label: 'Notificaciones Push & Módulos', icon: 'notifications_active' },
  { value: 'ui', label: 'UI & Eventos', icon: 'touch_app' },
  { value: 'storage', label: 'Caché & Storage', icon: 'database' },
  { value: 'network', label: 'Red & Sync', icon: 'router' },
  { value: 'modules', label: 'Onboarding & Módulos', icon: 'restart_alt' },
] as const;

/** A workbench for whoever runs the service, in Spanish only. */
export default function AdminDebugTab() {
  const [chosen, choose] = useState<(typeof SECTIONS)[number]['value']>('push');
  const tests = useNotificationTests();
  const content = {
    push: <PushSection tests={tests} />,
    ui: <InterfaceSection onPreview={tests.raiseInAppNotification} />,
    // Remounted, so that it measures at every visit.
    storage: chosen === 'storage' && <StorageSection />,
    network: <NetworkSection />,
    modules: <OnboardingSection />,
  };
  return (
    <div lang="es">
      <TabPage
        title="Panel de Debug & Clases de Diagnóstico"
        subtitle="Probadores interactivos de Notificaciones por Módulo, UI, Almacenamiento, Red y Módulos."
      >
        <Tabs label="Pruebas" tabs={SECTIONS} value={chosen} onChange={choose}>
          {SECTIONS.map(({ value }) => (
            <div
              key={value}
              hidden={value !== chosen}
              className="grid animate-rise-in grid-cols-1 gap-3"
            >
              {content[value]}
            </div>
          ))}
        </Tabs>
      </TabPage>
    </div>
  );
}
