import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { QueryFallback } from '@/ui/ListState';
import { SettingsHeader } from '@/ui/SettingsHeader';
import { useAccount } from './account';
import { EditProfileView } from './EditProfileView';

export default function EditProfile() {
  const { t } = useTranslation();
  const account = useAccount();
  // The form reads its values once, so it waits for the server's; without an answer the device's will do.
  const [isReady, setReady] = useState(false);
  if (!isReady && account.data && (!account.isFetching || account.failureCount > 0)) setReady(true);

  return (
    <>
      <SettingsHeader title={t('profile.title')} backTo="/settings" replace />
      <main className="page-column max-w-xl! py-5">
        {isReady && account.data ? (
          <EditProfileView account={account.data} />
        ) : (
          <QueryFallback query={{ ...account, isPending: account.isFetching }} />
        )}
      </main>
    </>
  );
}
