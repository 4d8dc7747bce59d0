/*
 * Lists the hits by section, under a heading for the source, and marks the selected one. The
 * parent counts hits in one list across the sections, so a section works out where its first hit
 * stands and adds the row's place. Hits report mouse moves and focus through onSelect and clicks
 * through onChoose; the selection lives with the parent and comes back as a position.
 */
import { useEffect, useRef } from 'react';
import { useTranslation } from '@/core/texts';
import { Icon } from '../../Icon';
import { styleOf } from './hitStyles';
import type { SearchRow, SearchSource } from './sources';
import type { SearchSection } from './useSearch';

interface SearchResultsProps {
  sections: SearchSection[];
  /** Position in the list of all hits. */
  selected: number;
  /**
   * Gets a position in the same count as `selected`, not one within the section.
   */
  onSelect: (position: number) => void;
  onChoose: (source: SearchSource, row: SearchRow) => void;
}

export function SearchResults({ sections, selected, onSelect, onChoose }: SearchResultsProps) {
  const { t } = useTranslation();
  return sections.map(({ source, rows }, place) => {
    // The number of hits in the sections above. With sections of 2, 3 and 4 rows, the third begins
    // at 5 and its second row is 6. This has to agree with the order in which the parent flattens
    // the sections.
    const first = sections.slice(0, place).reduce((sum, section) => sum + section.rows.length, 0);
    return (
      <section key={source.key} aria-labelledby={`search-${source.key}`}>
        <h2
          id={`search-${source.key}`}
          className="flex items-center gap-2 pt-3 pb-2 text-sm font-semibold text-on-surface-variant"
        >
          <Icon name={source.icon} size={18} />
          {t(`search.sources.${source.key}`)}
        </h2>
        <div className="flex flex-col gap-1.5">
          {rows.map((row, at) => (
            <Hit
              key={row.id}
              source={source}
              row={row}
              isSelected={first + at === selected}
              onSelect={() => onSelect(first + at)}
              onChoose={() => onChoose(source, row)}
            />
          ))}
        </div>
      </section>
    );
  });
}

interface HitProps {
  source: SearchSource;
  row: SearchRow;
  isSelected: boolean;
  onSelect: () => void;
  onChoose: () => void;
}

function Hit({ source, row, isSelected, onSelect, onChoose }: HitProps) {
  const { t } = useTranslation();
  const button = useRef<HTMLButtonElement>(null);
  const style = styleOf(source, row);
  // An empty string leaves the line out, and the title stands alone.
  const secondLine = source.secondLine(row, t);
  // The bar's colour comes either as a CSS value or as a class. A style with neither gets no bar.
  const hasAccent = style.accent || style.accentClass;

  useEffect(() => {
    // The arrow keys move the selection but not the focus, so the browser wouldn't scroll by
    // itself. 'nearest' leaves a hit alone that is already in full view. The optional call is for
    // environments without layout, such as jsdom, which lack scrollIntoView.
    if (isSelected) button.current?.scrollIntoView?.({ block: 'nearest' });
  }, [isSelected]);

  // The mouse selects by moving, not by entering, because browsers can report an entry when the
  // list scrolls under a resting pointer. A selected hit has no move handler, so further moves
  // over it set no state.
  return (
    <button
      ref={button}
      type="button"
      aria-current={isSelected || undefined}
      onClick={onChoose}
      onMouseMove={isSelected ? undefined : onSelect}
      onFocus={onSelect}
      className={`relative flex min-h-14 items-center gap-3 overflow-hidden rounded-2xl border px-3 py-2 text-left transition-colors ${isSelected ? 'border-primary bg-primary/8' : 'border-outline-variant/60'}`}
    >
      {hasAccent && (
        <span
          className={`absolute inset-y-0 left-0 w-1 ${style.accentClass ?? ''}`}
          style={{ backgroundColor: style.accent }}
        />
      )}
      <span
        className={`flex size-10 shrink-0 items-center justify-center rounded-xl ${style.tileClass ?? ''} ${style.iconClass ?? ''}`}
        style={{ color: style.color, backgroundColor: style.tileColor }}
      >
        <Icon name={style.icon} size={20} />
      </span>
      <span className="min-w-0 flex-1">
        <span className="block truncate font-medium">{row[source.column]}</span>
        {secondLine && (
          <span className="block truncate text-sm text-on-surface-variant">{secondLine}</span>
        )}
      </span>
      <Icon
        name="arrow_forward"
        size={20}
        className={isSelected ? 'text-primary' : 'text-on-surface-variant'}
      />
    </button>
  );
}
