const DAY = /^(\d{4})-(\d{2})-(\d{2})/;

type DateValue = string | number | Date | null | undefined;

/** A text that begins with a day is that day at local midnight, whatever follows it. */
export function parseLocalDate(value: DateValue): Date | null {
  if (!value) return null;
  const [, year, month, day] = (typeof value === 'string' && value.match(DAY)) || [];
  const date = year
    ? new Date(Number(year), (Number(month) || 1) - 1, Number(day) || 1)
    : new Date(value);
  return Number.isNaN(date.getTime()) ? null : date;
}

let deviceFormat: Intl.DateTimeFormat | undefined;

/** In the device's own date format. An unreadable value comes back as it is. */
export function formatLocalDate(value: DateValue): string {
  const date = parseLocalDate(value);
  deviceFormat ??= new Intl.DateTimeFormat();
  return date ? deviceFormat.format(date) : String(value ?? '');
}

export function formatTime12h(time: string | null | undefined): string {
  const [hourText = '', minutes = '00'] = (time ?? '').split(':');
  const hour = Number.parseInt(hourText, 10);
  return Number.isNaN(hour) ? '' : `${hour % 12 || 12}:${minutes} ${hour >= 12 ? 'PM' : 'AM'}`;
}
