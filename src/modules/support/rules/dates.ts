/**
 * Turns a time string into display text through three formatters built once at load: tickets are
 * fixed to Spanish, while the other two take the runtime's default locale.
 */
const TIME = { hour: '2-digit', minute: '2-digit' } as const;

const ticketTime = new Intl.DateTimeFormat('es', { day: '2-digit', month: 'short', ...TIME });
const chatTime = new Intl.DateTimeFormat(undefined, TIME);
const deviceDate = new Intl.DateTimeFormat();

/** Spanish in both languages, as the staff reads it. */
export const formatTicketTime = (time: string) => ticketTime.format(new Date(time));
export const formatChatTime = (time: string) => chatTime.format(new Date(time));
export const formatDeviceDate = (time: string) => deviceDate.format(new Date(time));
