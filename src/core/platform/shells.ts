// The functions that the phone and desktop applications add to the page. In a browser there are stand-ins that
// answer "no" or fail, so that callers needn't ask where they run.

type ShellPermission = 'granted' | 'denied' | 'prompt';

interface PhoneNotification {
  /** The phone takes positive numbers below 2^31 only. */
  id: number;
  title: string;
  body: string;
  at: Date;
  extra?: unknown;
  [option: string]: unknown;
}

interface PushChannel {
  id: string;
  name: string;
  description: string;
  lightColor: string;
  importance: number;
  visibility: number;
  sound: string;
  vibration: boolean;
  lights: boolean;
}

interface PushActionType {
  id: string;
  actions: { id: string; title: string }[];
}

interface PushMessage {
  title?: string;
  body?: string;
  data?: Record<string, string | undefined>;
}

export interface PushListener {
  registered: (token: string) => void;
  failed: (error: unknown) => void;
  received: (message: PushMessage) => void;
  /** The action is `tap` for the notification itself, else the id of the pressed button. */
  tapped: (message: PushMessage, actionId: string) => void;
}

export interface PhoneShell {
  /** `android`, or another platform's name; empty outside the shell. */
  platform: string;
  pushPermission: () => Promise<ShellPermission>;
  askForPush: () => Promise<ShellPermission>;
  createPushChannel: (channel: PushChannel) => Promise<void>;
  registerPushActions: (types: PushActionType[]) => Promise<void>;
  /** Each call makes the phone send its token again. Only the listener of the last call is used. */
  registerForPush: (listener: PushListener) => Promise<void>;
  askForNotifications: () => Promise<boolean>;
  schedule: (notification: PhoneNotification) => Promise<void>;
  cancelScheduled: (ids: number[]) => Promise<void>;
  /** Passes on links to the product's site that the phone opens with the app. Returns the function that ends this. */
  onAppLink: (open: (address: string) => void) => () => void;
  openAppSettings: () => Promise<void>;
  /** Asks for the face or fingerprint. False if it doesn't match or the phone has no such lock. */
  confirmIdentity: (reason: string) => Promise<boolean>;
}

export interface DesktopShell {
  notificationsGranted: () => Promise<boolean>;
  askForNotifications: () => Promise<boolean>;
  notify: (title: string, options: { body: string; [option: string]: unknown }) => Promise<void>;
  onDeepLinks: (open: (addresses: string[]) => void) => Promise<() => void>;
}

const notAvailable = () => Promise.reject(new Error('This needs the app, not the browser'));

const noPhone: PhoneShell = {
  platform: '',
  pushPermission: async () => 'denied',
  askForPush: async () => 'denied',
  createPushChannel: notAvailable,
  registerPushActions: notAvailable,
  registerForPush: notAvailable,
  askForNotifications: async () => false,
  schedule: notAvailable,
  cancelScheduled: notAvailable,
  onAppLink: () => () => {},
  openAppSettings: notAvailable,
  confirmIdentity: async () => false,
};

const noDesktop: DesktopShell = {
  notificationsGranted: async () => false,
  askForNotifications: async () => false,
  notify: notAvailable,
  onDeepLinks: async () => () => {},
};

interface ShellBridges {
  corvellePhone?: Partial<PhoneShell>;
  corvelleDesktop?: Partial<DesktopShell>;
  corvelleDesktopNotifications?: Partial<DesktopShell>;
  corvelleDesktopLinks?: Partial<DesktopShell>;
}
const page = globalThis as ShellBridges;

export const phoneShell = (): PhoneShell => ({ ...noPhone, ...page.corvellePhone });

/** The desktop application adds its functions in up to three objects, some of them after the page has started. */
const desktopBridges = () =>
  [page.corvelleDesktop, page.corvelleDesktopNotifications, page.corvelleDesktopLinks].filter(
    (bridge) => bridge !== undefined,
  );

export const hasDesktopShell = () => desktopBridges().length > 0;
export const desktopShell = (): DesktopShell =>
  Object.assign({ ...noDesktop }, ...desktopBridges());
