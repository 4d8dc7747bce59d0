/*
 * Lets the user choose between live chat and tickets, and says whether support is available. The
 * page component reads the presence and owns the navigation; the chooser and its cards receive
 * plain values and callbacks. Availability changes only the status line, so both choices stay
 * usable while support is offline.
 */
import { useNavigate } from 'react-router';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { SettingsHeader } from '@/ui/SettingsHeader';
import { useStaffPresence } from './data/presence';
import { StatusDot } from './StatusDot';
import { useBackTarget } from './useBackTarget';

export default function SupportTypeSelection() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  // A plain yes or no is enough here; the conversation page reads the number of staff from the
  // same hook.
  const { isAvailable } = useStaffPresence();
  return (
    <>
      <SettingsHeader title={t('support.title')} backTo={useBackTarget()} />
      <main className="page-column py-6">
        <SupportTypeChooser
          isSupportOnline={isAvailable}
          onGoToChat={() => void navigate('/support/chats')}
          onGoToTickets={() => void navigate('/support/tickets')}
        />
      </main>
    </>
  );
}

/**
 * The callbacks take no arguments, which keeps the routes in the page component and out of the
 * chooser.
 */
interface ChooserProps {
  isSupportOnline: boolean;
  onGoToChat: () => void;
  onGoToTickets: () => void;
}

/**
 * The status role lets screen readers announce a change of presence while the page is open. The
 * heading size is the smaller of 1.5rem and 9vw: with a 16px root that is 24px on common screens,
 * but 21.6px on one 240px wide, so long words still fit.
 */
function SupportTypeChooser({ isSupportOnline, onGoToChat, onGoToTickets }: ChooserProps) {
  const { t } = useTranslation();
  return (
    <section className="control-card stagger mx-auto flex max-w-2xl animate-fade-in flex-col items-center gap-5 p-5 sm:p-8">
      <p role="status" className="rounded-full border border-outline-variant px-3 py-1 text-sm">
        <StatusDot isOn={isSupportOnline}>
          {t(isSupportOnline ? 'support.status.online' : 'support.status.offline')}
        </StatusDot>
      </p>
      <span className="flex size-20 items-center justify-center rounded-3xl bg-primary/10 text-primary">
        <Icon name="support_agent" size={44} />
      </span>
      <div className="max-w-full text-center">
        <h2 className="text-[min(1.5rem,9vw)] leading-snug font-bold text-balance">
          {t('support.type.question')}
        </h2>
        <p className="mt-1.5 text-on-surface-variant">{t('support.type.subtitle')}</p>
      </div>
      <div className="grid w-full gap-3 sm:grid-cols-2">
        <Choice
          icon="forum"
          tint="bg-primary/10 text-primary"
          tag={t('supportPage.immediate')}
          title={t('support.type.chatTitle')}
          text={t('support.type.chatDesc')}
          onPress={onGoToChat}
        />
        <Choice
          icon="confirmation_number"
          tint="bg-indigo-500/10 text-indigo-500"
          tag={t('supportPage.followUp')}
          title={t('support.type.ticketTitle')}
          text={t('support.type.ticketDesc')}
          onPress={onGoToTickets}
        />
      </div>
    </section>
  );
}

/**
 * All five texts are required strings; onPress is joined on separately because it is a function.
 * The tint is a set of class names for the icon tile, not a colour value.
 */
type ChoiceProps = Record<'icon' | 'tint' | 'tag' | 'title' | 'text', string> & {
  onPress: () => void;
};

/**
 * The whole card is one button, so its parts are spans, as a button may not contain headings or
 * blocks. Tailwind finds classes by scanning the source text, so callers must pass tint as
 * complete names such as "bg-primary/10 text-primary"; names pieced together at run time would get
 * no styles.
 */
function Choice({ icon, tint, tag, title, text, onPress }: ChoiceProps) {
  return (
    <button
      type="button"
      onClick={onPress}
      className="flex flex-col items-start rounded-2xl border border-outline-variant/60 bg-surface-container-low p-4 text-left transition hover:border-primary active:scale-[0.99]"
    >
      <span className="mb-3 flex w-full items-center justify-between">
        <span className={`flex size-12 items-center justify-center rounded-xl ${tint}`}>
          <Icon name={icon} />
        </span>
        <Icon name="arrow_forward" size={20} className="text-on-surface-variant" />
      </span>
      <span className="text-xs font-bold tracking-wide text-on-surface-variant uppercase">
        {tag}
      </span>
      <span className="text-lg font-semibold">{title}</span>
      <span className="text-sm text-on-surface-variant">{text}</span>
    </button>
  );
}
