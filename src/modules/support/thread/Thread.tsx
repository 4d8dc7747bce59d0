import { Fragment, type ReactNode, useDeferredValue, useEffect, useRef } from 'react';
import { useTranslation } from '@/core/texts';
import type { SupportMessage } from '../rules/messages';

/** More than a screen holds. */
const FIRST_LINES = 40;

interface ThreadProps {
  /** Undefined until they are loaded. */
  lines: readonly SupportMessage[] | undefined;
  /** What stands above the lines and scrolls with them. */
  header?: ReactNode;
  children: (line: SupportMessage) => ReactNode;
}

/** The scrolling middle of a conversation. It fills what a flex column has left. */
export function Thread({ lines, header, children }: ThreadProps) {
  const { t } = useTranslation();
  const scroller = useRef<HTMLElement>(null);
  // The end of a long conversation shows first; the rest is rendered in the background.
  const isWhole = useDeferredValue(lines !== undefined, false);
  const lastId = lines?.at(-1)?.id;

  useEffect(() => {
    if (lastId) scroller.current?.scrollTo({ top: 0, behavior: 'smooth' });
  }, [lastId]);

  return (
    // A reversed column starts at its end (`top: 0`) and stays there when its size changes.
    <section
      ref={scroller}
      aria-label={t('supportPage.messages')}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard must be able to scroll it
      tabIndex={0}
      className="flex min-h-0 flex-1 flex-col-reverse overflow-y-auto -outline-offset-2 contain-strict"
    >
      <div className="mx-auto w-full max-w-3xl shrink-0 grow space-y-4 p-4 pb-[calc(var(--gutter)*4+var(--sync-room,0px))]">
        {header}
        {lines && (
          <div role="log" aria-busy={!isWhole} className="space-y-3">
            {(isWhole ? lines : lines.slice(-FIRST_LINES)).map((line) => (
              <Fragment key={line.id}>{children(line)}</Fragment>
            ))}
          </div>
        )}
      </div>
    </section>
  );
}
