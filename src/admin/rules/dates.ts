const spanish = (form: Intl.DateTimeFormatOptions) => {
  const formatter = new Intl.DateTimeFormat('es', form);
  return (time: string) => formatter.format(new Date(time));
};

// The staff reads these in Spanish, whatever the language of the interface.
export const formatDay = spanish({ day: '2-digit', month: 'short' });
export const formatTime = spanish({ hour: '2-digit', minute: '2-digit' });
export const formatMoment = spanish({ dateStyle: 'medium', timeStyle: 'short' });

/** What a `datetime-local` field takes; empty for a missing or unreadable time. */
export function toDateTimeLocalValue(time: string | null | undefined): string {
  const date = new Date(time ?? '');
  if (Number.isNaN(date.getTime())) return '';
  return new Date(date.getTime() - date.getTimezoneOffset() * 60_000).toISOString().slice(0, 16);
}
