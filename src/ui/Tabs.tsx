/*
 * Renders a row of tabs and, when there are children, the panel of the chosen one. The choice
 * belongs to the caller: a click or a key only reports a value through `onChange`, and the next
 * `value` moves the selection. After each change of the chosen index or the number of tabs, a
 * layout effect measures the chosen button, and the marker is drawn from that state.
 */
import {
  type ComponentProps,
  type KeyboardEvent,
  type ReactNode,
  useId,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { stepOfKey } from './dates/stepOfKey';
import { Icon } from './Icon';

interface Tab<Value> {
  value: Value;
  label: ReactNode;
  icon?: ComponentProps<typeof Icon>['name'];
  badge?: ReactNode;
}

interface TabsProps<Value> {
  /** Names the row for screen readers. */
  label: string;
  tabs: readonly Tab<Value>[];
  value: Value;
  onChange: (value: Value) => void;
  variant?: keyof typeof VARIANTS;
  /** Classes of the row. */
  className?: string;
  /** The content of the chosen tab. */
  children?: ReactNode;
}

const VARIANTS = {
  pill: {
    row: 'rounded-2xl bg-surface-container p-1',
    marker: 'inset-y-1 rounded-xl bg-surface shadow-sm',
  },
  underline: {
    row: 'border-b border-outline-variant/60',
    marker: 'bottom-0 h-0.75 rounded-t-full bg-primary',
  },
};

/** Tabs with a sliding marker. The row scrolls sideways when they don't fit. */
export function Tabs<Value extends string | number>({
  label,
  tabs,
  value,
  onChange,
  variant = 'pill',
  className = '',
  children,
}: TabsProps<Value>) {
  const id = useId();
  const row = useRef<HTMLDivElement>(null);
  const [marker, setMarker] = useState<{ left: number; width: number }>();
  const chosen = tabs.findIndex((tab) => tab.value === value);
  const count = tabs.length;
  // Only `undefined` means no panel; `null` as children still renders an empty one.
  const hasPanel = children !== undefined;

  useLayoutEffect(() => {
    const list = row.current;
    // Buttons come in document order, so `chosen` is also the index here. Without a match it is
    // -1, no button is found and the marker goes away.
    const buttons = [...(list?.querySelectorAll<HTMLElement>('[role=tab]') ?? [])];
    const tab = chosen < count ? buttons[chosen] : undefined;
    if (!list || !tab) return setMarker(undefined);
    const measure = () => setMarker({ left: tab.offsetLeft, width: tab.offsetWidth });
    measure();
    // Centres the chosen tab: at 300 with a width of 100 in a row of 240, this scrolls to 300 - 70
    // = 230. The browser limits values beyond either end.
    list.scrollLeft = tab.offsetLeft - (list.clientWidth - tab.offsetWidth) / 2;
    if (typeof ResizeObserver === 'undefined') return undefined;
    const observer = new ResizeObserver(measure);
    // Watches all the buttons, because a neighbour that grows, for example when its badge appears,
    // also shifts the chosen tab.
    for (const button of buttons) observer.observe(button);
    return () => observer.disconnect();
  }, [chosen, count]);

  const onKeyDown = (event: KeyboardEvent, from: number) => {
    // Home and End are steps relative to the focused tab: from index 2 of 4, Home is -2 and End is
    // 1.
    const steps = { ArrowLeft: -1, ArrowRight: 1, Home: -from, End: count - 1 - from };
    const step = stepOfKey(event, steps);
    if (step === undefined) return;
    event.preventDefault();
    // Adding `count` avoids a negative remainder: ArrowLeft on the first of 4 tabs gives (0 - 1 +
    // 4) % 4 = 3, the last one.
    const next = (from + step + count) % count;
    document.getElementById(`${id}-${next}`)?.focus();
    if (tabs[next]) onChange(tabs[next].value);
  };

  return (
    <>
      <div
        ref={row}
        role="tablist"
        aria-label={label}
        className={`scroll-row relative shrink-0 scroll-smooth ${VARIANTS[variant].row} ${className}`}
      >
        {marker && (
          <span
            aria-hidden
            style={marker}
            className={`absolute transition-[left,width] duration-300 ease-out ${VARIANTS[variant].marker}`}
          />
        )}
        {tabs.map((tab, index) => (
          <button
            key={tab.value}
            id={`${id}-${index}`}
            type="button"
            role="tab"
            aria-selected={index === chosen}
            aria-controls={hasPanel && index === chosen ? `${id}-panel` : undefined}
            tabIndex={index === Math.max(chosen, 0) ? 0 : -1}
            onClick={() => onChange(tab.value)}
            onKeyDown={(event) => onKeyDown(event, index)}
            className="relative flex min-h-11 min-w-fit flex-1 items-center justify-center gap-1.5 rounded-xl px-3 text-sm font-semibold text-on-surface-variant -outline-offset-2 transition-colors aria-selected:text-primary"
          >
            {tab.icon && <Icon name={tab.icon} size={20} filled={index === chosen} />}
            {tab.label}
            {tab.badge != null && (
              <span className="rounded-full bg-primary px-1.5 text-xs text-on-primary tabular-nums">
                {tab.badge}
              </span>
            )}
          </button>
        ))}
      </div>
      {hasPanel && (
        <div id={`${id}-panel`} role="tabpanel" aria-labelledby={`${id}-${chosen}`}>
          {children}
        </div>
      )}
    </>
  );
}
