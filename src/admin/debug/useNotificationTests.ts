/*
 * Holds the notification form and sends its contents in three ways: as an in-app notification, as
 * a test push and as a broadcast. The last two go through `send`, which makes the request inside
 * `run`, clears the old `result` first and sets the new one afterwards. The in-app way makes no
 * request here and leaves `result` alone.
 */
import { useState } from 'react';
import { showInAppNotification } from '@/core/notices/inApp';
import { errorText } from '@/ui/Field';
import { useRunOnce } from '@/ui/useRunOnce';
import { broadcast } from '../data/announcements';
import { adminPost } from '../data/requests';
import { showSuccess } from '../shared/feedback';
import { FIRST_PRESET, type NotificationPreset } from './presets';

type Words = Pick<NotificationPreset, 'title' | 'body'>;

/** The notification form, and the ways of sending what it holds. */
export function useNotificationTests() {
  const [form, setForm] = useState<NotificationPreset>({ ...FIRST_PRESET, category: 'academic' });
  const [result, setResult] = useState<{ success: boolean; message: string }>();
  const { run, isRunning } = useRunOnce((error) =>
    setResult({ success: false, message: errorText(error) }),
  );

  /** Link, category and actions are always the form's. */
  function raiseInAppNotification({ title, body, icon }: Words & { icon: string } = form) {
    // A form without a category goes out as 'system'; the initial form has 'academic'.
    const { link: url, category = 'system', actions } = form;
    showInAppNotification({ title, body, icon, url, category, actions, type: 'announcement' });
    showSuccess('Notificación enviada al panel In-App', 'notifications');
  }

  // Takes a function and not a promise, so that the request starts inside `run`, after the old
  // result is gone.
  const send = (request: () => ReturnType<typeof adminPost>, toast: string) =>
    void run(async () => {
      setResult(undefined);
      const { ok, status, data } = await request();
      // The answer may be plain text or an object; in an object `error` wins over `message`.
      const said = typeof data === 'string' ? data : (data?.error ?? data?.message);
      // Thrown, so that a refusal ends in the same handler as a failed request. A 500 without any
      // text reads "Error (500): Error status 500".
      if (!ok) throw new Error(`Error (${status}): ${said ?? `Error status ${status}`}`);
      setResult({
        success: true,
        message: said ?? 'Notificación enviada a tu cuenta correctamente.',
      });
      showSuccess(toast, 'send');
    });

  // Words passed in replace the form's for this one push; the form itself stays as it is.
  const sendPush = ({ title, body }: Words = form) =>
    send(
      () => adminPost('/api/admin/notifications/test', { title, body }),
      'Push FCM enviada a mi cuenta',
    );

  const sendBroadcast = () =>
    send(
      () =>
        broadcast({
          title: form.title,
          body: form.body,
          buttonText: 'Ver detalles',
          link: form.link,
        }),
      'Push FCM enviada a todos',
    );

  return {
    form,
    setForm,
    result,
    isSending: isRunning,
    raiseInAppNotification,
    sendPush,
    sendBroadcast,
  };
}

export type NotificationTests = ReturnType<typeof useNotificationTests>;
