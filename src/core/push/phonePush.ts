import { openNotification, showInAppNotification } from '../notices/inApp';
import { showToast } from '../notices/toast';
import { type PushListener, phoneShell } from '../shells';
import { translate } from '../texts';
import { toInApp, toPushAction } from './messages';

const channels = [
  [
    'academic_channel',
    'Académico (Clases y Entregas)',
    'Recordatorios de clases e hitos académicos',
    '#6366f1',
  ],
  [
    'calendar_channel',
    'Calendario (Eventos y Citas)',
    'Notificaciones de agenda y eventos del calendario',
    '#3b82f6',
  ],
  [
    'finance_channel',
    'Finanzas y Transacciones',
    'Alertas de gastos, suscripciones y balances',
    '#10b981',
  ],
  [
    'support_channel',
    'Soporte y Mensajes',
    'Respuestas a tickets de soporte y avisos importantes',
    '#f59e0b',
  ],
  ['fitness_channel', 'Fitness y Hábitos', 'Recordatorios de entrenamiento y metas', '#ef4444'],
  ['general_channel', 'General y Anuncios', 'Alertas prioritarias del sistema', '#8b5cf6'],
  [
    'high_importance_channel_v2',
    'Canal Principal V2',
    'Canal de notificaciones prioritarias',
    '#6366f1',
  ],
] as const;

const actions = {
  MEAL_ACTIONS: { MARK_DONE: 'Marcar como consumida', SNOOZE_15: 'Posponer 15m' },
  ACADEMIC_ACTIONS: { OPEN_SUBJECT: 'Ver Materia', SNOOZE_15: 'Posponer 15m' },
  CALENDAR_ACTIONS: { OPEN_EVENT: 'Ver Evento', DISMISS: 'Entendido' },
  FINANCE_ACTIONS: { VIEW_EXPENSE: 'Ver Movimiento', CONFIRM_TX: 'Confirmar' },
  SUPPORT_ACTIONS: { REPLY_TICKET: 'Responder Ticket', VIEW_TICKET: 'Ver Detalles' },
  FITNESS_ACTIONS: { START_WORKOUT: 'Empezar Rutina', SNOOZE_30: 'En 30 minutos' },
  GENERAL_ACTIONS: { VIEW_ALERT: 'Ver Alerta', DISMISS: 'Descartar' },
};

async function createChannels() {
  for (const [id, name, description, lightColor] of channels) {
    await phoneShell()
      .createPushChannel({
        id,
        name,
        description,
        lightColor,
        importance: 5,
        visibility: 1,
        sound: 'default',
        vibration: true,
        lights: true,
      })
      .catch((error) => console.warn('Could not create channel', id, error));
  }
}

async function registerActions() {
  const types = Object.entries(actions).map(([id, titles]) => ({
    id,
    actions: Object.entries(titles).map(([action, title]) => ({ id: action, title })),
  }));
  await phoneShell()
    .registerPushActions(types)
    .catch((error) => console.warn('Could not register notification action types:', error));
}

/** Whether the user lets the phone show push messages; asks only when `silent` is false. */
async function isAllowed(silent: boolean) {
  const shell = phoneShell();
  let permission = await shell.pushPermission();
  if (permission === 'prompt') {
    if (silent) return false;
    permission = await shell.askForPush();
  }
  if (permission === 'granted') return true;
  console.warn('User denied native push notification permissions');
  if (!silent) {
    showToast({
      message: translate('user.push.enableHint'),
      icon: 'notifications_off',
      duration: 4000,
    });
  }
  return false;
}

const listener = (onToken: (token: string) => void): PushListener => ({
  registered: onToken,
  failed: (error) => {
    console.error('Error on native registration:', error);
    showToast({
      message: translate('user.push.registrationFailed'),
      icon: 'notifications_off',
      duration: 5000,
    });
  },
  received: ({ data, ...notification }) => showInAppNotification(toInApp({ notification, data })),
  tapped: ({ data = {} }, action) => {
    if (data.url || action === 'tap') openNotification(toPushAction(data));
  },
});

export async function registerPhone(silent: boolean, onToken: (token: string) => void) {
  if (!(await isAllowed(silent))) return;
  await createChannels();
  await registerActions();
  await phoneShell().registerForPush(listener(onToken));
}
