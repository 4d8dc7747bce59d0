/*
 * Shows the folding table of contents of a legal document. It keeps no state: the parent says
 * whether it is open and which section is current, and learns of a choice through onChoose.
 * Scrolling to the section or closing the list is therefore up to the parent.
 */
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import type { LegalTocEntry } from './sections';

interface LegalContentsProps {
  entries: LegalTocEntry[];
  /**
   * The list stays in the document while closed; `inert` then keeps its buttons out of reach of
   * keyboard, pointer and screen readers.
   */
  isOpen: boolean;
  /**
   * If it matches no entry, none is marked as current.
   */
  activeId: string;
  onChoose: (id: string) => void;
}

/**
 * Numbers come from the position in `entries`, so index 0 shows as #1 and reordering renumbers
 * them. For entries that aren't current, aria-current is undefined and React leaves the attribute
 * out, which also keeps the aria-[current] styles off.
 */
export function LegalContents({ entries, isOpen, activeId, onChoose }: LegalContentsProps) {
  const { t } = useTranslation();
  return (
    <div className="legal-contents" data-open={isOpen} inert={!isOpen}>
      <div className="min-h-0 overflow-hidden">
        <section className="control-card mt-3 p-4 sm:p-5" aria-labelledby="legal-contents">
          <h2 id="legal-contents" className="flex items-center gap-2 font-semibold">
            <Icon name="format_list_bulleted" size={20} className="text-primary" />
            {t('legal.contentsHeading')}
          </h2>
          <p className="mt-0.5 text-sm text-on-surface-variant">{t('legal.contentsHint')}</p>
          <ol className="mt-3 grid grid-cols-1 max-h-96 gap-1 overflow-y-auto md:grid-cols-2">
            {entries.map(({ id, title }, place) => (
              <li key={id}>
                <button
                  type="button"
                  aria-current={id === activeId ? 'location' : undefined}
                  onClick={() => onChoose(id)}
                  className="flex min-h-11 w-full items-center gap-3 rounded-xl px-3 py-2 text-left text-[min(0.875rem,4.5vw)] transition-colors hover:bg-surface-container aria-[current]:bg-primary/10 aria-[current]:font-semibold aria-[current]:text-primary"
                >
                  <span className="w-[3ch] shrink-0 text-on-surface-variant tabular-nums">
                    #{place + 1}
                  </span>
                  <span className="min-w-0">{title}</span>
                </button>
              </li>
            ))}
          </ol>
        </section>
      </div>
    </div>
  );
}
