import { useTranslation } from '@/core/texts';

export default function Dashboard() {
  const { t } = useTranslation();
  return (
    <main className="page-column py-10">
      <h1 className="text-2xl font-bold">{t('common.hello')}</h1>
    </main>
  );
}
