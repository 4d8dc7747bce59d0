/*
 * Catches errors thrown while its children render and puts a full-page notice in their place.
 * React first takes the error into the state, which blanks the page, and then calls
 * `componentDidCatch`. That either reloads, when a code file could not be fetched, or sets the
 * trace, which makes the notice appear. The admin check starts after that and adds the technical
 * details if it succeeds. The texts come from the stored language, without the translation
 * context.
 */
import { Component, type ErrorInfo, type ReactNode } from 'react';
import { getCurrentUserId, NOBODY } from '@/core/auth/session';
import { emptyCache, must } from '@/core/data';
import { db } from '@/core/data/database';
import { isLostFile } from '@/core/platform/loadPart';
import { reloadFromServer, reloadOnce } from '@/core/platform/reload';
import { roleNames } from '@/core/system/settings';
import { errorTexts, storedLanguage } from '@/core/texts';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { FullPageNotice } from './FullPageNotice';

interface State {
  error?: unknown;
  /** Absent while the page may still reload by itself. Nothing is shown until that is decided. */
  trace?: string;
  /**
   * Stays false until the role has been read, and also when that read fails, so the details remain
   * hidden in doubt.
   */
  isAdmin: boolean;
}

async function readIsAdmin(): Promise<boolean> {
  const userId = getCurrentUserId();
  if (userId === NOBODY) return false;
  const rows = await must(
    db.from('app_user_roles').select('roles:app_roles(name)').eq('user_id', userId),
  );
  return roleNames(rows).includes('admin');
}

/** Empties the cache before the reload, because a cached row may be what the page can't render. */
async function startAnew() {
  // Skipped offline, where an emptied cache could not be filled again.
  if (navigator.onLine) await emptyCache();
  await reloadFromServer();
}

function leave() {
  // Changes the address without asking the router, and before the reload, which would otherwise
  // open the failing page again.
  history.replaceState(null, '', '/');
  void reloadFromServer();
}

const asText = (value: unknown) => {
  // Strings are returned as they are, since JSON would put quotes around them.
  if (typeof value === 'string') return value;
  return value instanceof Error ? String(value) : JSON.stringify(value, null, 2);
};

export class ErrorBoundary extends Component<{ children: ReactNode }, State> {
  override state: State = { isAdmin: false };

  static getDerivedStateFromError(error: unknown): Partial<State> {
    // Code can throw undefined or null. `render` takes an undefined error for "no error" and would
    // render the failing children again.
    return { error: error ?? 'Unknown error' };
  }

  override async componentDidCatch(error: unknown, { componentStack }: ErrorInfo) {
    // A rejected `reloadOnce` counts as "not reloaded". If it did reload, the trace stays unset
    // and the page blank until the browser has loaded it anew.
    if (isLostFile(error) && (await reloadOnce().catch(() => false))) return;
    console.error('Uncaught error:', error, componentStack);
    // The fallback must not be undefined, because `render` would go on showing nothing.
    this.setState({ trace: componentStack ?? '' });
    readIsAdmin().then(
      (isAdmin) => this.setState({ isAdmin }),
      (failure) => console.error('Error checking admin role in ErrorBoundary:', failure),
    );
  }

  override render() {
    const { error, trace, isAdmin } = this.state;
    if (error === undefined) return this.props.children;
    if (trace === undefined) return null;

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
