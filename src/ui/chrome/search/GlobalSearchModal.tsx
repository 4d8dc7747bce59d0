import { useEffect, useState } from 'react';
import { useIsSuspended } from '@/core/system/userStatus';
import { wasVerified } from '@/core/totp/verifiedSession';
import { lazySheet } from '../../lazySheet';
import type { SearchChip } from './sources';

const SearchDialog = lazySheet(async () => (await import('./SearchDialog')).SearchDialog);

export interface SearchDraft {
  text: string;
  chip: SearchChip;
}

const nothing: SearchDraft = { text: '', chip: 'all' };

/** Waits on every page for Ctrl+K or the button of the top bar; the search itself is fetched then. */
export function GlobalSearchModal() {
  const [isOpen, setIsOpen] = useState(false);
  const [draft, setDraft] = useState(nothing);
  const isSuspended = useIsSuspended();

  useEffect(() => {
    if (isSuspended) return setIsOpen(false);
    const open = () => {
      if (wasVerified()) setIsOpen(true);
    };
    const onKey = (event: KeyboardEvent) => {
      if (!(event.ctrlKey || event.metaKey) || event.key.toLowerCase() !== 'k') return;
      event.preventDefault();
      // What was typed stays for the next time.
      if (isOpen) setIsOpen(false);
      else open();
    };
    // On the way down: dialogs keep their keys to themselves.
    window.addEventListener('keydown', onKey, true);
    window.addEventListener('open-global-search', open);
    return () => {
      window.removeEventListener('keydown', onKey, true);
      window.removeEventListener('open-global-search', open);
    };
  }, [isOpen, isSuspended]);

  if (!isOpen) return null;
  const close = () => {
    setIsOpen(false);
    setDraft(nothing);
  };
  return <SearchDialog draft={draft} onChange={setDraft} onClose={close} />;
}
