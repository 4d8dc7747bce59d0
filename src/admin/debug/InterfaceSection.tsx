/*
 * Lets the visitor try the feedback that reaches a user outside the normal page content: toasts,
 * sounds, vibration and the in-app banner. Toasts and vibration are triggered here and sounds come
 * from ready-made functions, while the banner is raised through `onPreview`, the same function
 * that the push panel uses for its tests. The typed text is the only state.
 */
import { useState } from 'react';
import { showToast } from '@/core/notices/toast';
import { PillButton } from '@/ui/PillButton';
import { TextInput } from '@/ui/TextInput';
import { Card } from '../shared/layout';
import { playAlertTone, playRestBeep, playSuccessChord } from './sounds';
import type { NotificationTests } from './useNotificationTests';

/**
 * `label` is both the text of the button and its React key. What is left after taking out `label`
 * and `message` is spread into `showToast`, so a field added here reaches it as well.
 */
const TOASTS = [
  { label: 'ℹ️ Info Toast', message: 'ℹ️ Toast de Información', icon: 'info', type: 'info' },
  {
    label: '✅ Éxito Toast',
    message: '✅ Acción completada exitosamente',
    icon: 'check_circle',
    type: 'success',
  },
  {
    label: '⚠️ Alerta Toast',
    message: '⚠️ Advertencia de prueba de sistema',
    icon: 'warning',
    type: 'warning',
  },
  { label: '❌ Error Toast', message: '❌ Error simulado de prueba', icon: 'error', type: 'error' },
] as const;

/**
 * Patterns alternate milliseconds of vibration and of pause, beginning with vibration: [100, 50,
 * 100] is two pulses of 100 ms with 50 ms between them, 250 ms in all. `label` is the React key
 * here and must stay unique.
 */
const VIBRATIONS = [
  { button: '👆 Click (50ms)', pattern: [50], label: 'Click Suave' },
  { button: '✌️ Doble Pulso', pattern: [100, 50, 100], label: 'Doble Pulso' },
  { button: '💥 Fuerte (300ms)', pattern: [300], label: 'Pulso Fuerte' },
];

/**
 * Fixed on purpose of a quick preview: the text typed for the toasts has no influence on it.
 */
const PREVIEW = {
  title: '🧪 Alerta de Prueba',
  body: 'Esta es una notificación de prueba en vivo.',
  icon: 'notifications',
};

function vibrateDevice(pattern: number[], label: string) {
  // Browsers without the Vibration API lack the method altogether, and calling it there would
  // throw.
  if (!navigator.vibrate)
    return showToast({ message: 'API de vibración no disponible', icon: 'warning' });
  navigator.vibrate(pattern);
  // Names the pattern that was asked for, which shows that the click arrived even on a device that
  // has the API but no motor.
  showToast({ message: `Vibración háptica: ${label}`, icon: 'vibration' });
}

export function InterfaceSection({
  onPreview,
}: {
  /**
   * Taken from the type of the hook, so that a changed signature there shows up here when
   * compiling.
   */
  onPreview: NotificationTests['raiseInAppNotification'];
}) {
  // While this is empty, each button shows its own message, because `text || message` passes over
  // ''. Once something is typed, all four show that text, and keep their own icon and type.
  const [text, setText] = useState('');
  return (
    <>
      <h3 className="text-lg font-semibold">Eventos de Interfaz y Retroalimentación</h3>
      <div className="grid grid-cols-1 gap-3 md:grid-cols-2">
        <Card icon="notifications" title="Generador de Toast Interactivo">
          <TextInput
            aria-label="Mensaje del toast"
            placeholder="Escribe un mensaje personalizado..."
            value={text}
            onChange={(event) => setText(event.target.value)}
          />
          <div className="grid grid-pairs gap-2">
            {TOASTS.map(({ label, message, ...toast }) => (
              <PillButton
                key={label}
                onClick={() => showToast({ ...toast, message: text || message })}
              >
                {label}
              </PillButton>
            ))}
          </div>
        </Card>
        <Card
          icon="volume_up"
          title="Efectos Sonoros Web Audio API"
          subtitle="Generados dinámicamente con osciladores Web Audio sin depender de archivos de audio externos."
        >
          <div className="flex flex-wrap gap-2 *:grow">
            <PillButton icon="timer" onClick={playRestBeep}>
              Beep Descanso
            </PillButton>
            <PillButton icon="music_note" onClick={playSuccessChord}>
              Acorde Éxito
            </PillButton>
            <PillButton icon="warning" onClick={playAlertTone}>
              Tono Alerta
            </PillButton>
          </div>
        </Card>
        <Card
          icon="vibration"
          title="Simulador de Vibración Háptica"
          subtitle="Prueba patrones de vibración háptica en dispositivos móviles táctiles."
        >
          <div className="flex flex-wrap gap-2 *:grow">
            {VIBRATIONS.map(({ button, pattern, label }) => (
              <PillButton key={label} onClick={() => vibrateDevice(pattern, label)}>
                {button}
              </PillButton>
            ))}
          </div>
        </Card>
        <Card
          icon="mark_email_unread"
          title="In-App Notification Drawer"
          subtitle="Dispara el banner interactivo flotante en pantalla para previsualizar notificaciones internas."
        >
          <PillButton icon="play_arrow" className="w-full" onClick={() => onPreview(PREVIEW)}>
            Ejecutar Previsualización In-App
          </PillButton>
        </Card>
      </div>
    </>
  );
}
