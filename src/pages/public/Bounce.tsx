import { useEffect } from 'react';
import { useNavigate, useSearchParams } from 'react-router';
import { isDesktopShell } from '@/core/platform';
import { inAppPath } from '@/core/security';
import { LoadingPage } from '@/shell/LoadingPage';

/** How long the system may take to open the desktop app. */
const HANDOVER_MS = 1500;

const mayHaveDesktopApp = () => isDesktopShell() || /windows/i.test(navigator.userAgent);

/** Where links to a place in the application lead: the desktop app if there is one, else this page's site. */
export default function DeepLinkHandler() {
  const navigate = useNavigate();
  const [query] = useSearchParams();
  const path = inAppPath(query.get('path'));

  useEffect(() => {
    const stay = () => void navigate(path ?? '/', { replace: true });
    if (!path || !mayHaveDesktopApp()) return stay();
    location.href = `corvelle:/${path}`;
    const timer = setTimeout(stay, HANDOVER_MS);
    return () => clearTimeout(timer);
  }, [path, navigate]);

  return <LoadingPage />;
}
