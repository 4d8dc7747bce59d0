import { type FirebaseApp, getApps, initializeApp } from '@firebase/app';
import { deleteToken, getMessaging, getToken } from '@firebase/messaging';
import { config } from '../config';

const client = () => {
  const app: FirebaseApp = getApps()[0] ?? initializeApp(config.messaging);
  return getMessaging(app);
};

/** This device's messaging token, as soon as there is a background worker to receive messages. */
export const readToken = async () =>
  getToken(client(), {
    vapidKey: config.vapidKey,
    serviceWorkerRegistration: await navigator.serviceWorker.ready,
  });

export async function forgetToken() {
  // The client then knows the worker whose token it has to delete. Otherwise it would register its own.
  await readToken();
  await deleteToken(client());
}
