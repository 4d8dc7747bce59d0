/*
 * Offers ready-made test notifications by module and, below them, a form to send one with other
 * words. Both halves work on the `tests` object that the page hands in: choosing a card puts its
 * preset into the form, the fields edit it there, and the outcome of sending comes back as
 * `result`. The buttons on a card pass their preset directly, without a detour through the form.
 * Only the browser's permission is kept as state here.
 */
import { useState } from 'react';
import { pushService } from '@/core/push';
import { isPushAvailable } from '@/core/push/available';
import { Disclosure } from '@/ui/Collapse';
import { Icon } from '@/ui/Icon';
import { IconTile } from '@/ui/IconTile';
import { PillButton } from '@/ui/PillButton';
import { TextArea } from '@/ui/TextArea';
import { TextInput } from '@/ui/TextInput';
import { showWarning } from '../shared/feedback';
import { Card } from '../shared/layout';
import { Chip, Notice, TONES } from '../shared/tones';
import { type NotificationPreset, PRESET_GROUPS } from './presets';
import type { NotificationTests } from './useNotificationTests';

/**
 * As a property of `globalThis`, a missing `Notification` is merely undefined, whereas the bare
 * name would throw in a browser without it. Otherwise this is the browser's own word: 'default',
 * 'granted' or 'denied'.
 */
const readPermission = () => globalThis.Notification?.permission ?? 'not_supported';

export function PushSection({ tests }: { tests: NotificationTests }) {
  // The chip looks its text up by the number of presets: 0 gives 'Próximamente', 1 gives '1
  // notificación', and from 2 on the array has no entry, so 3 falls through to '3 notificaciones'.
  // A group without presets is still listed, with a notice in place of the cards.
  return (
    <>
      <Card title="Catálogo Desplegable de Notificaciones por Módulo">
        <div className="divide-y divide-outline-variant/60">
          {PRESET_GROUPS.map(({ name, icon, tone, presets }) => (
            <Disclosure
              key={name}
              className="py-1.5"
              title={
                <span className="flex min-w-0 flex-1 items-center gap-3">
                  <IconTile icon={icon} color={TONES[tone]} />
                  <span className="flex min-w-0 flex-1 flex-wrap items-center justify-between gap-x-2">
                    {name}
                    <Chip tone={presets.length > 0 ? 'primary' : 'neutral'}>
                      {['Próximamente', '1 notificación'][presets.length] ??
                        `${presets.length} notificaciones`}
                    </Chip>
                  </span>
                </span>
              }
            >
              <div className="grid grid-cols-1 gap-3 py-2 md:grid-cols-2">
                {presets.map((preset) => (
                  <PresetCard key={preset.id} preset={preset} tests={tests} />
                ))}
                {presets.length === 0 && (
                  <Notice>
                    <strong className="block">Módulo {name}</strong>
                    No hay notificaciones push automáticas programadas en el backend actualmente
                    para este módulo.
                  </Notice>
                )}
              </div>
            </Disclosure>
          ))}
        </div>
      </Card>
      <Sender tests={tests} />
    </>
  );
}

/**
 * The upper button loads the preset into the form, the lower two fire it at once. They are
 * siblings because HTML allows no button inside another.
 */
function PresetCard({ preset, tests }: { preset: NotificationPreset; tests: NotificationTests }) {
  // Compared by id, because each edit in the form makes a new object. `{ ...form, title }` keeps
  // the id, so the card stays marked while its words are being changed.
  const isSelected = preset.id === tests.form.id;
  return (
    <div className={`control-card ${isSelected ? 'border-primary' : ''}`}>
      <button
        type="button"
        aria-pressed={isSelected}
        onClick={() => tests.setForm(preset)}
        className="flex w-full gap-3 rounded-2xl p-3 text-left"
      >
        <Icon name={preset.icon} className="text-primary" />
        <span className="min-w-0 text-sm">
          <span className="block truncate font-semibold">{preset.title}</span>
          <span className="line-clamp-2 text-on-surface-variant">{preset.body}</span>
        </span>
      </button>
      <div className="flex flex-wrap gap-2 px-3 pb-3 *:grow">
        <PillButton onClick={() => tests.raiseInAppNotification(preset)}>📱 In-App</PillButton>
        <PillButton disabled={tests.isSending} onClick={() => tests.sendPush(preset)}>
          🔔 Push FCM
        </PillButton>
      </div>
    </div>
  );
}

/**
 * Edits only title and body; the spread carries the rest of the preset along. Whoever picks the
 * support ticket and rewrites its title still has its link, category and action in the form.
 */
function Sender({ tests }: { tests: NotificationTests }) {
  // `isSending` is shared with the cards: one push under way disables their push buttons as well
  // as those here, while raising a notification in the app alone stays possible.
  const { form, setForm, result, isSending } = tests;
  // The function is passed, not its result, so React calls it for the first render only.
  // Afterwards the state changes only through `askPermission`.
  const [permission, setPermission] = useState(readPermission);

  async function askPermission() {
    // Checked before `init`, so that the visitor is told the reason in words.
    if (!isPushAvailable()) {
      return showWarning(
        'Las notificaciones push no están configuradas o este navegador no las admite.',
      );
    }
    // A failure is logged and goes no further, so the permission below is read again in either
    // case.
    await pushService
      .init(false)
      .catch((error) => console.error('Error requesting push permission:', error));
    // Asks the browser what holds now, since the prompt may have been accepted, refused or
    // dismissed. Only 'granted' removes the hint and turns the chip to its success tone.
    setPermission(readPermission());
  }

  return (
    <Card
      icon="notifications_active"
      title="Envío Personalizado de Notificaciones (Mi Cuenta)"
      action={
        <Chip tone={permission === 'granted' ? 'success' : 'warning'}>● Permiso: {permission}</Chip>
      }
    >
      {permission !== 'granted' && (
        <div className="flex flex-wrap items-center justify-between gap-2 text-sm text-on-surface-variant">
          El permiso de notificaciones push no está concedido en este navegador.
          <PillButton tone="warning" onClick={() => void askPermission()}>
            Conceder Permiso
          </PillButton>
        </div>
      )}
      <TextInput
        label="Título de la Notificación"
        value={form.title}
        onChange={(event) => setForm({ ...form, title: event.target.value })}
      />
      <TextArea
        label="Mensaje / Cuerpo"
        rows={2}
        value={form.body}
        onChange={(event) => setForm({ ...form, body: event.target.value })}
      />
      <div className="grid grid-cols-1 gap-2 md:grid-cols-3">
        <PillButton
          tone="filled"
          icon="rocket_launch"
          className="md:col-span-3"
          isBusy={isSending}
          onClick={() => {
            // Called with empty parentheses, here and in the two buttons below: given to `onClick`
            // directly, these methods would receive the click event in the place where the cards
            // pass a preset.
            tests.raiseInAppNotification();
            tests.sendPush();
          }}
        >
          Enviar In-App + Push (FCM) simultáneamente a mi cuenta
        </PillButton>
        <PillButton icon="mark_email_unread" onClick={() => tests.raiseInAppNotification()}>
          Solo In-App Drawer
        </PillButton>
        <PillButton icon="send" disabled={isSending} onClick={() => tests.sendPush()}>
          Solo Push FCM a mi cuenta
        </PillButton>
        <PillButton
          tone="warning"
          icon="campaign"
          disabled={isSending}
          onClick={tests.sendBroadcast}
        >
          Broadcast a Todos
        </PillButton>
      </div>
      {result && (
        <Notice role="status" tone={result.success ? 'success' : 'error'}>
          {result.message}
        </Notice>
      )}
    </Card>
  );
}
