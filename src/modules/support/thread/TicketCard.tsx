/*
 * Shows the key facts of a support ticket: status, category, id and, if there is one, the
 * description. The same layout serves two kinds of reader, who differ only in the set of text keys
 * that `reader` picks from the table.
 */
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { type Conversation, categoryName } from '../rules/conversations';

/**
 * Both sets need the same keys, since the card reads `texts.title` and the others without knowing
 * which set it has. `as const` keeps the values as literal types, so that `t` receives exact keys
 * rather than any string.
 */
const TEXTS = {
  holder: {
    title: 'support.ticketInfo',
    status: 'support.statusTitle',
    open: 'support.status.open',
    closed: 'support.status.closed',
    category: 'support.category',
    description: 'support.problemDescription',
  },
  guest: {
    title: 'support.guestChat.ticketInfo',
    status: 'support.guestChat.status',
    open: 'support.guestChat.open',
    closed: 'support.guestChat.closed',
    category: 'support.guestChat.category',
    description: 'support.guestChat.problemDescription',
  },
} as const;

const LABEL = 'text-xs font-medium text-on-surface-variant';

interface TicketCardProps {
  id: string;
  /**
   * Only these three fields are asked for, so a caller needs no complete conversation. The id
   * comes separately.
   */
  ticket: Pick<Conversation, 'status' | 'category' | 'description'>;
  reader: keyof typeof TEXTS;
}

/**
 * A ticket without a category is shown as 'General', which goes through `categoryName` like any
 * other. A long id is cut off visually, but its `title` holds all of it and one click selects it
 * whole. An empty description leaves out its row.
 */
export function TicketCard({ id, ticket, reader }: TicketCardProps) {
  const { t } = useTranslation();
  const texts = TEXTS[reader];
  // Every status other than 'open' gets the closed label and loses the green colour.
  const isOpen = ticket.status === 'open';
  return (
    <div className="control-card p-4">
      <h2 className="mb-3 flex items-center gap-2 font-semibold">
        <Icon name="receipt_long" size={20} className="text-primary" />
        {t(texts.title)}
      </h2>
      <dl className="flex flex-wrap gap-x-5 gap-y-3 text-sm sm:grid sm:grid-cols-3">
        <div>
          <dt className={LABEL}>{t(texts.status)}</dt>
          <dd className={`font-semibold ${isOpen ? 'text-success' : ''}`}>
            {t(isOpen ? texts.open : texts.closed)}
          </dd>
        </div>
        <div>
          <dt className={LABEL}>{t(texts.category)}</dt>
          <dd className="font-semibold wrap-anywhere">
            {categoryName(t, ticket.category || 'General')}
          </dd>
        </div>
        <div className="min-w-0 flex-1 basis-12">
          <dt className={LABEL}>ID</dt>
          <dd title={id} className="truncate font-mono select-all">
            {id}
          </dd>
        </div>
        {ticket.description && (
          <div className="col-span-3 w-full">
            <dt className={LABEL}>{t(texts.description)}</dt>
            <dd
              // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard must be able to scroll it
              tabIndex={0}
              className="mt-1 max-h-36 overflow-y-auto rounded-xl bg-surface-container-low p-3 whitespace-pre-wrap wrap-anywhere"
            >
              {ticket.description}
            </dd>
          </div>
        )}
      </dl>
    </div>
  );
}
