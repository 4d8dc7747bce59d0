/*
 * Shows a card about push notifications according to the view that `usePushPrompt` reports:
 * nothing, a hint on how to reactivate them, or the question itself. The answers go back to that
 * hook. Apart from the card, a signed-in user's id starts the push service. While a card is
 * mounted, its height is published as a CSS variable on the root element.
 */
import type { Session } from '@supabase/supabase-js';
import { type ReactNode, useEffect, useId } from 'react';
import { pushService } from '@/core/push';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { usePushPrompt } from './usePushPrompt';

interface CardProps {
  icon: string;
  title: string;
  text: string;
  children: ReactNode;
}

/**
 * Used as a ref: React calls it when the card is mounted and calls the returned function when the
 * card goes. A card 180 pixels high sets the variable to '180px'. The height is measured only at
 * mounting.
 */
function keepToastsAbove(card: HTMLElement) {
  const { style } = document.documentElement;
  style.setProperty('--prompt-height', `${card.offsetHeight}px`);
  return () => {
    style.removeProperty('--prompt-height');
  };
}

function Card({ icon, title, text, children }: CardProps) {
  // Links the section to its heading, so that the title becomes the accessible name of the card.
  const id = useId();
  return (
    <section ref={keepToastsAbove} aria-labelledby={id} className="push-prompt">
      <div className="flex gap-3" role="status">
        <span className="flex size-11 shrink-0 items-center justify-center rounded-2xl bg-primary/15 text-primary">
          <Icon name={icon} />
        </span>
        <div className="min-w-0">
          <h2 id={id} className="font-semibold">
            {title}
          </h2>
          <p className="mt-1 text-sm text-on-surface-variant">{text}</p>
        </div>
      </div>
      <div className="mt-4 flex gap-2">{children}</div>
    </section>
  );
}

/** Registers the device of whoever signs in, and asks once whether it may show notifications. */
export default function PushPrompt({ session }: { session: Session | null }) {
  const { t } = useTranslation();
  const userId = session?.user.id;
  const { view, isAsking, accept, later, close } = usePushPrompt(userId);

  // Depends on the id, not on the session object, so a new session of the same user doesn't start
  // the service again. It stands above the early return because hooks must run on each render, and
  // so it works while the card is hidden too.
  useEffect(() => {
    if (userId) void pushService.init();
  }, [userId]);

  if (view === 'hidden') return null;
  // The `key` differs from that of the question, so a change from one view to the other mounts a
  // new card, whose height is measured afresh.
  if (view === 'blocked') {
    return (
      <Card
        key={view}
        icon="settings"
        title={t('notificationsSettings.reactivateTitle')}
        text={t('notificationsSettings.reactivateDesc')}
      >
        <PrimaryButton variant="secondary" onClick={close}>
          {t('common.close')}
        </PrimaryButton>
      </Card>
    );
  }
  // While `isAsking` is true, one button is disabled and the other shows that it is loading.
  return (
    <Card
      key={view}
      icon="notifications_active"
      title={t('notificationsSettings.pushPromptTitle')}
      text={t('notificationsSettings.pushPromptDesc')}
    >
      <PrimaryButton variant="secondary" onClick={later} disabled={isAsking}>
        {t('notificationsSettings.pushPromptLater')}
      </PrimaryButton>
      <PrimaryButton onClick={accept} loading={isAsking}>
        {t('notificationsSettings.pushPromptAllow')}
      </PrimaryButton>
    </Card>
  );
}
