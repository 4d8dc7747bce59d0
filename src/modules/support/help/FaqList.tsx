/*
 * Draws the questions as an accordion whose whole state is one id. The questions and answers are
 * marked as Spanish for screen readers.
 */
import { useState } from 'react';
import { Collapse } from '@/ui/Collapse';
import { Icon } from '@/ui/Icon';
import type { HelpFaq } from './faqs';

/** One answer is open at a time; it stays open while the search hides it. */
export function FaqList({ faqs }: { faqs: HelpFaq[] }) {
  // An id rather than a position, since a search shifts positions. Undefined means that all are
  // closed: with "a" open, pressing "b" swaps them, and pressing "b" again clears it.
  const [openId, setOpenId] = useState<string>();
  return faqs.map(({ id, question, answer }) => {
    const isOpen = id === openId;
    return (
      <div key={id} lang="es" className="border-t border-outline-variant/60 px-4">
        <button
          type="button"
          aria-expanded={isOpen}
          aria-controls={id}
          onClick={() => setOpenId(isOpen ? undefined : id)}
          className="flex min-h-14 w-full items-center justify-between gap-3 rounded-xl py-2 text-left font-medium"
        >
          {question}
          <Icon
            name="expand_more"
            className={`text-on-surface-variant transition-transform ${isOpen ? 'rotate-180' : ''}`}
          />
        </button>
        <Collapse id={id} isOpen={isOpen}>
          <p className="pb-4 text-sm text-on-surface-variant">{answer}</p>
        </Collapse>
      </div>
    );
  });
}
