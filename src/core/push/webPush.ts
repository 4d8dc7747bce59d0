import { type FirebaseApp, getApps, initializeApp } from '@firebase/app';
import { deleteToken, getMessaging, getToken } from '@firebase/messaging';
import { config } from '../config';

const WORKER_WAIT_MS = 10_000;

const client = () => {
  const app: FirebaseApp = getApps()[0] ?? initializeApp(config.messaging);
  return getMessaging(app);
};

/** Without a background worker this would wait for ever. */
function activeWorker(): Promise<ServiceWorkerRegistration> {
  const late = new Promise<never>((_resolve, reject) =>
    setTimeout(reject, WORKER_WAIT_MS, new Error('There is no background worker')),
  );
  return Promise.race([navigator.serviceWorker.ready, late]);
}

/** This device's messaging token. Asks the user for permission while that is undecided. */
export const readToken = async () =>
  getToken(client(), {
    vapidKey: config.vapidKey,
    serviceWorkerRegistration: await activeWorker(),
  });

export async function forgetToken() {
  // The client deletes from the worker that it last read a token with, else it registers its own.
  await readToken();
  await deleteToken(client());
}
