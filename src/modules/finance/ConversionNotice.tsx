import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';

interface ConversionNoticeProps {
  from: string;
  to: string;
  /** Missing while it is being looked up. */
  rate: number | undefined;
}

/** What saving an account in another currency does to its past. */
export function ConversionNotice({ from, to, rate }: ConversionNoticeProps) {
  const { t } = useTranslation();
  const values: Record<string, string> = { from, to, rate: `1 ${from} = ${rate ?? '…'} ${to}` };
  // Every second part is the name of a value.
  const parts = t('financeForms.conversion.text').split(/\{(\w+)\}/);
  return (
    <div role="status" className="flex animate-rise-in gap-3 rounded-2xl bg-primary/10 p-4 text-sm">
      <Icon name="published_with_changes" className="text-primary" />
      <div>
        <h3 className="font-semibold">{t('financeForms.conversion.title')}</h3>
        <p className="mt-1 text-on-surface-variant">
          {parts.map((part, index) =>
            index % 2 ? (
              <strong key={part} className="text-on-surface">
                {values[part]}
              </strong>
            ) : (
              part
            ),
          )}
        </p>
      </div>
    </div>
  );
}
