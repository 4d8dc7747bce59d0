import { Component, type ErrorInfo, type ReactNode } from 'react';
import { getCurrentUserId, NOBODY } from '@/core/auth/session';
import { emptyCache, must } from '@/core/data';
import { db } from '@/core/data/database';
import { isOnServer, reloadFromServer } from '@/core/platform/reload';
import { roleNames } from '@/core/system/settings';
import { errorTexts, storedLanguage, TranslationProvider } from '@/core/texts';
import { pause, within } from '@/core/within';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { ConnectionScreen } from './ConnectionScreen';
import { FullPageNotice } from './FullPageNotice';

const RELOAD_KEY = 'last-chunk-error-refresh';
const WAIT_KEY = 'chunk-error-wait';
const RELOAD_PAUSE_MS = 5000;
/** For a page that comes from such a reload: on a slow line it takes long to fail again. */
const SECOND_PAUSE_MS = 60_000;
const FIRST_WAIT_MS = 1500;
const LONGEST_WAIT_MS = 10_000;
/** Before the user is told, since most losses are over by then. */
const PATIENCE_MS = 20_000;

interface State {
  error?: unknown;
  /** Absent until it is clear that a reload won't do. */
  trace?: string;
  isAdmin: boolean;
}

/** The browsers' words for a page module that a new release has replaced. */
function isOutdatedModule(error: unknown): boolean {
  const { name = '', message = '' } = (error ?? {}) as Partial<Error>;
  return (
    name === 'ChunkLoadError' ||
    /failed to fetch dynamically imported module|error loading dynamically imported module|importing a module script failed|unable to preload css/i.test(
      message,
    )
  );
}

/** Nothing before the first reload, and then twice as long each time that it hasn't helped. */
function nextWait(): number {
  const last = Number(sessionStorage.getItem(RELOAD_KEY) ?? 0);
  const isSecond = performance.timeOrigin - last < RELOAD_PAUSE_MS;
  const since = Date.now() - last;
  if (since > (isSecond ? SECOND_PAUSE_MS : RELOAD_PAUSE_MS)) return 0;
  return Number(sessionStorage.getItem(WAIT_KEY)) * 2 || FIRST_WAIT_MS;
}

/**
 * Reloads for a new release. Where that hasn't helped it may have been the line: then once all files can be had to which
 * the document has links. Rejects where no marks can be kept: the page could reload for ever.
 */
async function reloadWhenThere() {
  const wait = nextWait();
  const links = document.querySelectorAll<HTMLLinkElement>('link[href*="/assets/"]');
  const files = wait ? [...links].map(({ href }) => href) : [location.href];
  const areThere = async () => (await Promise.all(files.map(isOnServer))).every(Boolean);
  await pause(wait);
  let next = FIRST_WAIT_MS;
  while (!(await within(LONGEST_WAIT_MS, areThere()))) {
    await pause(next);
    next = Math.min(next * 1.5, LONGEST_WAIT_MS);
  }
  sessionStorage.setItem(RELOAD_KEY, String(Date.now()));
  sessionStorage.setItem(WAIT_KEY, String(wait));
  location.reload();
  return true;
}

/** Until the connection is back, a reload would lead to the browser's own error page. */
const reloadOnline = () => navigator.onLine && location.reload();

const Offline = () => (
  <TranslationProvider>
    <ConnectionScreen offline onRetry={reloadOnline} />
  </TranslationProvider>
);

async function readIsAdmin(): Promise<boolean> {
  const userId = getCurrentUserId();
  if (userId === NOBODY) return false;
  const rows = await must(
    db.from('app_user_roles').select('roles:app_roles(name)').eq('user_id', userId),
  );
  return roleNames(rows).includes('admin');
}

/** Stored rows that the page can't render would only break it again. */
async function startAnew() {
  if (navigator.onLine) await emptyCache();
  await reloadFromServer();
}

function leave() {
  history.replaceState(null, '', '/');
  void reloadFromServer();
}

const asText = (value: unknown) => {
  if (typeof value === 'string') return value;
  return value instanceof Error ? String(value) : JSON.stringify(value, null, 2);
};

export class ErrorBoundary extends Component<{ children: ReactNode }, State> {
  override state: State = { isAdmin: false };

  static getDerivedStateFromError(error: unknown): Partial<State> {
    return { error: error ?? 'Unknown error' };
  }

  override async componentDidCatch(error: unknown, { componentStack }: ErrorInfo) {
    if (isOutdatedModule(error)) {
      if (!navigator.onLine) return window.addEventListener('online', reloadOnline);
      if (await within(PATIENCE_MS, reloadWhenThere())) return;
    }
    console.error('Uncaught error:', error, componentStack);
    this.setState({ trace: componentStack ?? '' });
    readIsAdmin().then(
      (isAdmin) => this.setState({ isAdmin }),
      (failure) => console.error('Error checking admin role in ErrorBoundary:', failure),
    );
  }

  override render() {
    const { error, trace, isAdmin } = this.state;
    if (error === undefined) return this.props.children;
    if (trace === undefined) return navigator.onLine ? null : <Offline />;

    const texts = errorTexts(storedLanguage()).boundary;
    return (
      <FullPageNotice icon="error" title={texts.title} text={texts.message}>
        <PrimaryButton onClick={startAnew}>{texts.retry}</PrimaryButton>
        <PrimaryButton variant="secondary" onClick={leave}>
          {texts.back}
        </PrimaryButton>
        {isAdmin && (
          <details className="mt-4 text-left text-sm">
            <summary className="py-2 text-on-surface-variant">{texts.logs}</summary>
            <pre className="max-h-80 overflow-auto rounded-xl bg-surface-container p-4 text-xs">
              {asText(error)}
              {trace}
            </pre>
          </details>
        )}
      </FullPageNotice>
    );
  }
}
