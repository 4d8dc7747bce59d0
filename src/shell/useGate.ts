import { useEffect, useState } from 'react';
import { isNetworkError, useOfflineStore } from '@/core/offline';
import { APP_VERSION, isAndroidApp, isWebBrowser } from '@/core/platform';
import { usePreferencesStore } from '@/core/preferences';
import {
  compareVersions,
  readSetting,
  readVersion,
  roleNames,
  type SystemSettings,
  useSystemSettings,
  useUserRoles,
} from '@/core/system/settings';
import { useUserStatus } from '@/core/system/userStatus';
import { useIsVerified } from '@/core/totp/verifiedSession';
import { chooseGate } from './gates';

interface Lookup {
  data: unknown;
  dataUpdatedAt: number;
  error: Error | null;
  isPending: boolean;
  isFetched: boolean;
  refetch: () => unknown;
}

const text = (value: unknown) => (typeof value === 'string' ? value : '');
const hasNothing = ({ data, error }: Lookup) => data === undefined && error !== null;

/** The oldest version that may be used, and where to get a newer one. A browser always loads the newest. */
function requiredUpdate(settings: SystemSettings | undefined) {
  if (isWebBrowser()) return { version: '', link: '' };
  const links = readSetting(settings, 'dynamic_links');
  return {
    version: text(readSetting(settings, 'app_versions')?.min_version),
    link: text(isAndroidApp() ? links?.android : links?.pc),
  };
}

/** Which gate is shut for this user, with what its screen needs. */
export function useGate(userId: string | undefined, sessionChecked: boolean) {
  const status = useUserStatus(userId);
  const roles = useUserRoles(userId);
  const settings = useSystemSettings();
  const online = useOfflineStore((store) => store.online);
  const preferencesLoading = usePreferencesStore((store) => store.loading);
  const isVerified = useIsVerified();
  const [accepted, setAccepted] = useState<{ userId: string | undefined; version: number }>();

  const account: Lookup[] = userId ? [status, roles] : [];
  // Nothing that a visitor sees on the web depends on the settings: the page needn't wait for them.
  const needsSettings = Boolean(userId) || !isWebBrowser() || !online;
  const lookups: Lookup[] = needsSettings ? [...account, settings] : account;
  const errors = lookups.filter(hasNothing).map(({ error }) => error);
  const unreachable = errors.some(isNetworkError);

  const loading =
    !sessionChecked ||
    preferencesLoading ||
    account.some((lookup) => lookup.isPending || (!online && hasNothing(lookup))) ||
    (settings.isPending && needsSettings);

  const update = requiredUpdate(settings.data);
  const terms = readVersion(readSetting(settings.data, 'legal_docs')?.version);
  const acceptedTerms = Math.max(
    readVersion(status.data?.accepted_terms_version),
    accepted?.userId === userId ? (accepted?.version ?? 0) : 0,
  );

  const wereAllTried = lookups.every((lookup) => !lookup.isPending || lookup.isFetched);
  const [isOpen, setOpen] = useState(false);
  // The screen of a failed lookup stays while the lookup is repeated automatically.
  const [staysFailed, setStaysFailed] = useState(false);
  const gate = chooseGate({
    staysOpen: isOpen && wereAllTried && !preferencesLoading,
    failed: (errors.length > 0 && !unreachable) || (staysFailed && loading && online),
    loading,
    online,
    suspended: status.data?.is_suspended === true,
    updateRequired: !compareVersions(APP_VERSION, update.version),
    // Before the code of the second factor, the database would refuse to store that the terms are accepted.
    termsRequired:
      isVerified &&
      status.data !== undefined &&
      terms > acceptedTerms &&
      !roleNames(roles.data).includes('admin'),
  });

  if (isOpen !== (gate === 'open')) setOpen(!isOpen);
  if (staysFailed !== (gate === 'failed')) setStaysFailed(!staysFailed);

  const retry = () => {
    setStaysFailed(false);
    for (const lookup of lookups) lookup.refetch();
  };
  // Some lookups are repeated from time to time. Once one of them is answered, those that failed are worth a try.
  const answeredAt = Math.max(...lookups.map(({ dataUpdatedAt }) => dataUpdatedAt));
  // biome-ignore lint/correctness/useExhaustiveDependencies: only an answer is a reason to ask again
  useEffect(() => {
    for (const lookup of lookups.filter(hasNothing)) lookup.refetch();
  }, [answeredAt]);
  return { gate, update, retry, acceptTerms: () => setAccepted({ userId, version: terms }) };
}
