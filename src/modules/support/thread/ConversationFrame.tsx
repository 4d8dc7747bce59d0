/*
 * Lays out the page around a conversation for tickets and chats alike: a header with the way back,
 * the title and a live status, then the thread, then an optional footer. The main area is allowed
 * to shrink below its content (`min-h-0`) and doesn't scroll itself, so the child has to bring its
 * own scrolling.
 */
import type { ReactNode } from 'react';
import { useTranslation } from '@/core/texts';
import { keepAboveForm } from '@/shell/keepAboveForm';
import { stayAboveKeyboard } from '@/ui/dialog/keyboard';
import { IconButton } from '@/ui/IconButton';
import { IconTile } from '@/ui/IconTile';
import type { ConversationKind } from '../rules/conversations';

interface ConversationFrameProps {
  /**
   * Chooses only the icon and its colours here.
   */
  kind: ConversationKind;
  title: string;
  /**
   * Shown in a `status` region, so screen readers announce changes to it.
   */
  status: ReactNode;
  onBack: () => void;
  /**
   * A falsy value leaves out the whole bar, with its border and padding. A tall footer is capped
   * at three quarters and scrolls inside.
   */
  footer: ReactNode;
  /** The `Thread`. */
  children: ReactNode;
}

/**
 * Kept outside the component so that the ref stays the same function; a new one on each render
 * would make React detach and attach it again.
 */
const followKeyboard = (frame: HTMLDivElement) => stayAboveKeyboard(frame);

/** Fills the screen: header and footer stay, the thread between them scrolls. */
export function ConversationFrame(props: ConversationFrameProps) {
  const { kind, title, status, onBack, footer, children } = props;
  const { t } = useTranslation();
  return (
    <div
      ref={followKeyboard}
      className="fixed inset-x-0 top-(--banners-height,0px) bottom-0 flex flex-col bg-background"
    >
      <header className="border-b border-outline-variant/60 bg-surface pt-[env(safe-area-inset-top)]">
        <div className="mx-auto flex min-h-16 max-w-3xl items-center gap-3 px-4 py-2">
          <IconButton
            icon="arrow_back"
            label={t('supportPage.back')}
            onPress={onBack}
            className="-mx-2"
          />
          <IconTile
            icon={kind === 'ticket' ? 'confirmation_number' : 'forum'}
            color={
              kind === 'ticket' ? 'bg-amber-500/15 text-amber-600' : 'bg-primary/10 text-primary'
            }
          />
          <div className="min-w-0">
            <h1 title={title} className="truncate text-lg leading-tight font-bold">
              {title}
            </h1>
            <p role="status" className="text-xs text-on-surface-variant">
              {status}
            </p>
          </div>
        </div>
      </header>
      <main className="flex min-h-0 flex-1 flex-col">
        {children}
        {footer && (
          <div
            ref={keepAboveForm}
            className="max-h-3/4 shrink-0 overflow-y-auto border-t border-outline-variant/60 bg-surface pb-[env(safe-area-inset-bottom)]"
          >
            <div className="mx-auto max-w-3xl px-4 py-3">{footer}</div>
          </div>
        )}
      </main>
    </div>
  );
}
