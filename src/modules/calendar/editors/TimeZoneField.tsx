/*
 * A searchable list for choosing a time zone, built as a combobox that is worked by typing, arrow
 * keys or pointer. Focusing the field starts a search, which opens the list; choosing, Escape or
 * leaving the field ends it. The search text and the highlighted row are local, and the owner
 * hears only of a chosen zone. When that zone isn't the device's own, a button below leads back to
 * it.
 */
import { type KeyboardEvent, useId, useState } from 'react';
import { foldText } from '@/core/formats';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { TextInput } from '@/ui/TextInput';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';
import { deviceZone } from '../rules/zones';
import { zoneName } from '../views/entryParts';

interface TimeZoneFieldProps {
  value: string;
  onChange: (zone: string) => void;
}

/** "Bogotá" and "New York" find their zones. */
const searchable = (text: string) => foldText(zoneName(text)).trim();

/**
 * Used as the ref of the highlighted row. `nearest` scrolls only if the row is out of view, so
 * moving within the visible part doesn't shift the list.
 */
const showNearby = (element: HTMLElement | null) => element?.scrollIntoView({ block: 'nearest' });

/** Typing only searches: the zone changes when one is picked from the list. */
export function TimeZoneField({ value, onChange }: TimeZoneFieldProps) {
  const { t } = useTranslation();
  const listId = useId();
  /** The list is open while there is a search. */
  const [search, setSearch] = useState<string>();
  const [active, setActive] = useState(0);
  // An empty search is still open and matches every zone; only undefined means closed.
  const isOpen = search !== undefined;
  const wanted = searchable(search ?? '');
  // The current zone comes first, and the set removes its second appearance. It is also the only
  // option where the browser can't list its zones.
  const zones = isOpen
    ? [...new Set([value, ...(Intl.supportedValuesOf?.('timeZone') ?? [])])].filter((zone) =>
        searchable(zone).includes(wanted),
      )
    : [];

  const isElsewhere = value !== deviceZone();
  // The button that returns to the device's zone disappears once pressed. The count falling from 1
  // to 0 signals that removal, so that focus can go to the wrapper, which is focusable for this
  // purpose.
  const place = useFocusAfterRemoval<HTMLDivElement>(isElsewhere ? 1 : 0);

  // Each new text gives another list, so the highlight returns to its first row.
  const find = (text: string) => {
    setSearch(text);
    setActive(0);
  };
  // Enter on a list without results passes undefined, which closes the list and keeps the zone.
  const choose = (zone: string | undefined) => {
    if (zone) onChange(zone);
    setSearch(undefined);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key === 'Escape') return setSearch(undefined);
    const step = { ArrowDown: 1, ArrowUp: -1, Enter: 0 }[event.key];
    if (!isOpen || step === undefined) return;
    // Keeps Enter from submitting the form and the arrows from moving the text cursor. Other keys,
    // and a closed list, have returned before this.
    event.preventDefault();
    // The highlight stops at both ends: with three zones, down from index 2 gives min(3, 2), so 2.
    // With no zones the upper bound is -1, and the outer `max` brings it back to 0.
    if (step === 0) choose(zones[active]);
    else setActive(Math.max(Math.min(active + step, zones.length - 1), 0));
  };

  return (
    <div ref={place} tabIndex={-1} className="relative outline-none">
      <TextInput
        role="combobox"
        aria-expanded={isOpen}
        aria-controls={listId}
        aria-activedescendant={zones[active] && `${listId}-${active}`}
        autoComplete="off"
        label={t('addEventModal.timezone')}
        placeholder={t('addEventModal.searchTimezone')}
        value={search ?? zoneName(value)}
        onFocus={({ target }) => {
          // The search starts from the current zone's name, selected so that the first key typed
          // replaces it.
          find(zoneName(value));
          target.select();
        }}
        onBlur={() => setSearch(undefined)}
        onChange={({ target }) => find(target.value)}
        onKeyDown={onKeyDown}
      />
      {/* It opens upwards: the field is near the end of the sheet, under the save button and the keyboard. */}
      <div
        id={listId}
        role="listbox"
        aria-label={t('addEventModal.timezone')}
        hidden={!isOpen}
        // The input keeps the focus, or the list would close before the click.
        onMouseDown={(event) => event.preventDefault()}
        className="control-card absolute inset-x-0 bottom-full z-10 max-h-48 overflow-y-auto p-1 shadow-lg"
      >
        {zones.map((zone, index) => (
          <button
            key={zone}
            id={`${listId}-${index}`}
            ref={index === active ? showNearby : undefined}
            type="button"
            role="option"
            tabIndex={-1}
            aria-selected={zone === value}
            onClick={() => choose(zone)}
            className={`flex min-h-11 w-full items-center justify-between rounded-xl px-3 text-left text-sm hover:bg-surface-container aria-selected:font-semibold aria-selected:text-primary ${index === active ? 'bg-surface-container' : ''}`}
          >
            {zoneName(zone)}
            {zone === value && <Icon name="check" size={18} />}
          </button>
        ))}
        {zones.length === 0 && (
          <p className="p-3 text-sm text-on-surface-variant">{t('addEventModal.noResults')}</p>
        )}
      </div>
      {isElsewhere && (
        <button
          type="button"
          onClick={() => choose(deviceZone())}
          className="min-h-11 text-sm font-semibold text-primary"
        >
          {t('addEventModal.returnToZone')}
        </button>
      )}
    </div>
  );
}
