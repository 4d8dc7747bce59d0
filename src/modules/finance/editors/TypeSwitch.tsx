/*
 * Offers expense and income as two segments and passes the chosen one to the parent, which holds
 * the value.
 */
import { useTranslation } from '@/core/texts';
import { OptionPicker } from '@/ui/OptionPicker';
import type { MoneyType } from '../rules/money';

interface TypeSwitchProps {
  label: string;
  /** The catalogue with the two labels. */
  texts: 'transactionModal' | 'recurringTransactionModal';
  value: MoneyType;
  onChange: (type: MoneyType) => void;
}

/**
 * The label is passed on as an aria label. Both catalogues have the keys `expense` and `income`,
 * so `texts` alone decides the wording.
 */
export function TypeSwitch({ label, texts, value, onChange }: TypeSwitchProps) {
  const { t } = useTranslation();
  return (
    <OptionPicker
      variant="segments"
      ariaLabel={label}
      value={value}
      onChange={onChange}
      options={[
        {
          value: 'expense',
          label: t(`${texts}.expense`),
          icon: 'trending_down',
          iconColor: 'text-error',
        },
        {
          value: 'income',
          label: t(`${texts}.income`),
          icon: 'trending_up',
          iconColor: 'text-success',
        },
      ]}
    />
  );
}
