/*
 * Offers the calendar views as a segmented picker. The caller holds the value; its props pass
 * straight through, with variant and options set after them so that they can't be overridden.
 */
import { useTranslation } from '@/core/texts';
import { OptionPicker } from '@/ui/OptionPicker';
import { CALENDAR_VIEWS, type CalendarView } from '../data/preferences';

interface ViewSwitcherProps {
  label?: string;
  ariaLabel?: string;
  value: CalendarView;
  onChange: (view: CalendarView) => void;
}

export function ViewSwitcher(props: ViewSwitcherProps) {
  const { t } = useTranslation();
  const options = CALENDAR_VIEWS.map(({ value, name }) => ({
    value,
    label: t(`calendar.${name}`),
  }));
  return <OptionPicker {...props} variant="segments" options={options} />;
}
