/*
 * Draws the global search: the query field, the module chips, and below them quick links, hits, a
 * notice of no hits or a spinner. Text and chip belong to the parent as a draft, so edits go up
 * through onChange, and the id of the selected hit is kept here. The trimmed text and the chip go
 * into useSearch, whose sections are flattened into one list, so that arrow keys, mouse and Enter
 * share the same positions. Choosing a hit or a link navigates first and then closes the dialog.
 */
import { type KeyboardEvent, useEffect, useId, useState } from 'react';
import { useNavigate } from 'react-router';
import { useTranslation } from '@/core/texts';
import { DialogFrame } from '../../dialog/DialogFrame';
import { Icon } from '../../Icon';
import { Spinner } from '../../Spinner';
import { useOpenModules } from '../modules';
import type { SearchDraft } from './GlobalSearchModal';
import { NoHits } from './NoHits';
import { QuickLinks } from './QuickLinks';
import { SearchField } from './SearchField';
import { SearchResults } from './SearchResults';
import { type SearchRow, type SearchSource, searchChips } from './sources';
import { useSearch } from './useSearch';

interface SearchDialogProps {
  draft: SearchDraft;
  /**
   * Takes the whole draft: a new text keeps the chip, and a new chip keeps the text.
   */
  onChange: (draft: SearchDraft) => void;
  onClose: () => void;
}

export function SearchDialog({ draft, onChange, onClose }: SearchDialogProps) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  // Ties the field's aria-controls to the container of the results.
  const resultsId = useId();
  const isOpen = useOpenModules();
  // The search and the reset of the selection depend on the trimmed text, so a space typed at the
  // end starts no new search. The field itself still shows the draft as typed.
  const text = draft.text.trim();
  const { found, isSearching, trouble } = useSearch(text, draft.chip);
  // By its id: hits that arrive late may stand above it.
  const [selectedId, setSelectedId] = useState<string>();

  // In the order SearchResults draws them: after a section of 2 rows, the next section's first hit
  // is at position 2.
  const hits = found?.flatMap(({ source, rows }) => rows.map((row) => ({ source, row }))) ?? [];
  // A subject selected at position 3 moves to 5 when two routines arrive above it. With no id, or
  // one that is no longer among the hits, findIndex gives -1 and the first hit counts as selected.
  const selected = Math.max(
    0,
    hits.findIndex(({ row }) => row.id === selectedId),
  );
  // Undefined while the list is empty, which Enter and the footer check for.
  const hit = hits[selected];
  const select = (position: number) => setSelectedId(hits[position]?.row.id);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new search begins at its first hit
  useEffect(() => setSelectedId(undefined), [text, draft.chip]);

  const goTo = (path: string, state?: Record<string, string>) => {
    // In place of the step on the history that lets Back close the dialog.
    navigate(path, { replace: true, state });
    onClose();
  };
  const choose = (source: SearchSource, row: SearchRow) => {
    // Most kinds hand over the row's own id, for example { openRecipeId: row.id }. Where the
    // source has its own value and that is empty, the page opens without state.
    const value = source.sent ? source.sent(row) : row.id;
    goTo(source.path, value ? { [source.stateKey]: value } : undefined);
  };

  const onKeyDown = (event: KeyboardEvent) => {
    // While an input method composes a word, Enter and the arrows belong to it and must not choose
    // or move a hit.
    if (event.nativeEvent.isComposing) return;
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    if (step) {
      // Otherwise the arrows would also move the caret to the start or end of the text.
      event.preventDefault();
      // Stops at both ends instead of going round: with 5 hits, a step down from 4 stays at 4.
      // With none, the inner minimum is -1, the maximum makes it 0, and no id is stored.
      select(Math.max(0, Math.min(selected + step, hits.length - 1)));
    }
    if (event.key === 'Enter' && hit) {
      // By then the dialog has given the focus back, and the key would press the button that has it.
      event.preventDefault();
      choose(hit.source, hit.row);
    }
  };

  // Quick hits can stand above the spinner while slower ones are awaited. The notice of no hits
  // waits until isSearching is false, since a late source may still bring some.
  return (
    <DialogFrame placement="top" onClose={onClose} label={t('search.open')}>
      <SearchField
        text={draft.text}
        onChange={(next) => onChange({ ...draft, text: next })}
        onKeyDown={onKeyDown}
        resultsId={resultsId}
      />
      <div className="chrome-chips px-4 py-3">
        {searchChips
          .filter(({ id }) => id === 'all' || isOpen(id))
          .map(({ id, icon }) => (
            <button
              key={id}
              type="button"
              aria-pressed={id === draft.chip}
              onClick={() => onChange({ ...draft, chip: id })}
              className="chrome-chip"
            >
              <Icon name={icon} size={18} />
              {t(`search.chips.${id}`)}
            </button>
          ))}
      </div>
      <div id={resultsId} className="min-h-0 flex-1 overflow-y-auto overscroll-contain px-4 pb-4">
        {text === '' && <QuickLinks onChoose={goTo} />}
        {!isSearching && found && hits.length === 0 && (
          <NoHits text={text} chip={draft.chip} trouble={trouble} />
        )}
        {found && hits.length > 0 && (
          <SearchResults sections={found} selected={selected} onSelect={select} onChoose={choose} />
        )}
        {isSearching && (
          <p
            className={`flex items-center justify-center gap-3 text-on-surface-variant ${hits.length > 0 ? 'pt-6 pb-2' : 'py-16'}`}
          >
            <Spinner />
            {t('search.searching')}
          </p>
        )}
      </div>
      {text !== '' && !trouble && (
        <footer className="flex shrink-0 justify-between border-t border-outline-variant/60 px-5 py-3 text-xs text-on-surface-variant">
          <span className="max-sm:hidden">{t('search.navHint')}</span>
          <span role="status">
            {found && t(hits.length === 1 ? 'search.hitsOne' : 'search.hits', { n: hits.length })}
            {/* The focus stays in the field while the arrow keys go through the hits. */}
            {hit && <span className="sr-only">: {hit.row[hit.source.column]}</span>}
          </span>
        </footer>
      )}
    </DialogFrame>
  );
}
