import { Link } from 'react-router';
import { useTranslation } from '@/core/texts';
import { FullPageNotice } from '@/shell/FullPageNotice';

export default function EmailConfirmed() {
  const { t } = useTranslation();
  return (
    <FullPageNotice
      icon="verified"
      tone="success"
      title={t('auth.confirmed.title')}
      text={t('auth.confirmed.description')}
    >
      <Link to="/login" className="control-button control-button-primary">
        {t('auth.confirmed.continue')}
      </Link>
    </FullPageNotice>
  );
}
