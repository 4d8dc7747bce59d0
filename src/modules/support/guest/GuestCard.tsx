/*
 * Offers a visitor two ways into support without an account. Creating a ticket is left to the
 * parent through `onCreate`, while consulting an existing one goes straight to the access page.
 */
import { useNavigate } from 'react-router';
import { useTranslation } from '@/core/texts';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Heading } from './Heading';

export function GuestCard({ onCreate }: { onCreate: () => void }) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  return (
    <section className="control-card mx-auto mt-2 flex max-w-md animate-rise-in flex-col gap-3 p-6">
      <Heading
        icon="contact_support"
        title={t('support.guest.title')}
        text={t('support.guest.desc')}
      />
      <PrimaryButton className="mt-3" onClick={onCreate}>
        {t('support.guest.createBtn')}
      </PrimaryButton>
      <PrimaryButton variant="secondary" onClick={() => void navigate('/support/guest-access')}>
        {t('support.guest.consultBtn')}
      </PrimaryButton>
    </section>
  );
}
