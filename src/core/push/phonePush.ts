/*
 * Registers the phone for push messages through the phone shell and turns what the shell reports
 * into notices, toasts and navigation. `registerPhone` settles the permission first and stops
 * there unless it is granted. It then loads the texts that the channel names and action titles
 * need, creates both, and registers last. The token leaves through the caller's callback, so
 * nothing is stored here.
 */
import { openNotification, showInAppNotification } from '../notices/inApp';
import { showToast } from '../notices/toast';
import { type PushListener, phoneShell } from '../platform/shells';
import { loadTexts, storedLanguage, translate } from '../texts';
import { toInApp, toPushAction } from './messages';

/**
 * Each row holds a channel's id, the key of its texts and its light colour. `toInApp` can derive a
 * category from such an id: `finance_channel` gives `finance`.
 */
const channels = [
  ['academic_channel', 'academic', '#6366f1'],
  ['calendar_channel', 'calendar', '#3b82f6'],
  ['finance_channel', 'finance', '#10b981'],
  ['support_channel', 'support', '#f59e0b'],
  ['fitness_channel', 'fitness', '#ef4444'],
  ['general_channel', 'general', '#8b5cf6'],
  ['high_importance_channel_v2', 'main', '#6366f1'],
] as const;

const actions = {
  MEAL_ACTIONS: { MARK_DONE: 'consumed', SNOOZE_15: 'snooze15' },
  ACADEMIC_ACTIONS: { OPEN_SUBJECT: 'openSubject', SNOOZE_15: 'snooze15' },
  CALENDAR_ACTIONS: { OPEN_EVENT: 'openEvent', DISMISS: 'understood' },
  FINANCE_ACTIONS: { VIEW_EXPENSE: 'viewExpense', CONFIRM_TX: 'confirm' },
  SUPPORT_ACTIONS: { REPLY_TICKET: 'reply', VIEW_TICKET: 'viewTicket' },
  FITNESS_ACTIONS: { START_WORKOUT: 'startWorkout', SNOOZE_30: 'snooze30' },
  GENERAL_ACTIONS: { VIEW_ALERT: 'viewAlert', DISMISS: 'dismiss' },
} as const;

async function createChannels() {
  for (const [id, texts, lightColor] of channels) {
    // A channel that fails is only logged, so the loop goes on with the next one and the
    // registration still follows.
    await phoneShell()
      .createPushChannel({
        id,
        name: translate(`notificationsSettings.channels.${texts}.name`),
        description: translate(`notificationsSettings.channels.${texts}.about`),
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
    actions: Object.entries(titles).map(([action, text]) => ({
      id: action,
      title: translate(`notificationsSettings.actions.${text}`),
    })),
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
    // A silent start leaves here without the warning or the toast, since the user hasn't refused
    // anything yet.
    if (silent) return false;
    permission = await shell.askForPush();
  }
  if (permission === 'granted') return true;
  console.warn('User denied native push notification permissions');
  // The `user` texts must have been loaded by the caller, as `initNative` does; `registerPhone`
  // loads only `notificationsSettings`.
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
  // The action `tap` opens something even without a `url`, because `addressOf` then gives `/`.
  // With another action and no `url`, nothing opens.
  tapped: ({ data = {} }, action) => {
    if (data.url || action === 'tap') openNotification(toPushAction(data));
  },
});

export async function registerPhone(silent: boolean, onToken: (token: string) => void) {
  if (!(await isAllowed(silent))) return;
  await loadTexts(storedLanguage(), 'notificationsSettings');
  await createChannels();
  await registerActions();
  await phoneShell().registerForPush(listener(onToken));
}
