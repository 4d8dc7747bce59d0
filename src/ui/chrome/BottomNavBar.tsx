/*
 * Draws the navigation bar: the items in two halves around an optional central button, with a dot
 * under the active one. The caller decides what is active by id or path, and whether items are
 * links or buttons. A press anywhere in the bar records where the dot stands in a variable shared
 * by all bars, and the next dot that mounts starts its glide from there.
 */
import {
  type ComponentType,
  type CSSProperties,
  type ReactNode,
  useLayoutEffect,
  useRef,
} from 'react';
import { Link } from 'react-router';
import { useTranslation } from '@/core/texts';
import { Icon } from '../Icon';
import { type NavItem, shortNavLabel } from './navItems';

interface NavLinkProps {
  to: string;
  className?: string;
  style?: CSSProperties;
  'aria-current'?: 'page' | undefined;
  children: ReactNode;
}

interface BottomNavBarProps {
  navItems?: NavItem[];
  activePath?: string;
  /** Marks this item as the open one, whatever `activePath` is. */
  activeItemId?: string;
  onItemClick?: (id: string) => void;
  onFabClick?: () => void;
  showFab?: boolean;
  /** The central button then arranges the bar instead of adding something. */
  isDashboard?: boolean;
  /**
   * Takes the place of the router's `Link` and gets the same props; it isn't used when
   * `onItemClick` is given.
   */
  LinkComponent?: ComponentType<NavLinkProps>;
}

const leftEdge = (dot: Element) => dot.getBoundingClientRect().left;

/** Where the dot stood when the bar was last pressed: each page has a bar of its own, and the dot glides on. */
let dotPressed: number | undefined;

function ActiveDot() {
  const dot = useRef<HTMLSpanElement>(null);
  // Runs before the browser paints, so the dot isn't seen at its new place first. One pressed at
  // 40 that mounts at 200 gets `--from: -160px`. Before any press there is nothing to glide from,
  // and the property stays unset.
  useLayoutEffect(() => {
    if (!dot.current || dotPressed === undefined) return;
    dot.current.style.setProperty('--from', `${dotPressed - leftEdge(dot.current)}px`);
  }, []);
  return <span ref={dot} className="nav-dot" />;
}

function ItemContent({ item, isActive }: { item: NavItem; isActive: boolean }) {
  const { t } = useTranslation();
  return (
    <>
      <Icon
        name={item.icon}
        size={22}
        filled={isActive}
        className={`transition-transform duration-300 ease-spring ${isActive ? 'scale-110' : ''}`}
      />
      {/* The fixed height keeps the bar from jumping when the texts arrive. */}
      <span className="h-4 max-w-full truncate text-[length:min(0.75rem,var(--gutter)*3.25,3.1vw)] leading-4 font-medium tracking-tight">
        {shortNavLabel(item, t)}
      </span>
      {isActive && <ActiveDot />}
    </>
  );
}

export function BottomNavBar({
  navItems = [],
  activePath = '',
  activeItemId,
  onItemClick,
  onFabClick,
  showFab = true,
  isDashboard = false,
  LinkComponent = Link,
}: BottomNavBarProps) {
  const { t } = useTranslation();
  // An odd item goes to the left: 3 items split into 2 and 1. The right half is left out only if
  // it is empty and there is no central button, which otherwise needs it to stay in the middle.
  const middle = Math.ceil(navItems.length / 2);

  const renderItem = (item: NavItem) => {
    // Paths must be equal, so a page below an item's path doesn't mark that item.
    const isActive = activeItemId ? item.id === activeItemId : item.path === activePath;
    const props = {
      className: `nav-item ${isActive ? 'text-primary' : 'text-on-surface-variant hover:text-on-surface'}`,
      'aria-current': isActive ? ('page' as const) : undefined,
    };
    const content = <ItemContent item={item} isActive={isActive} />;
    // With `onItemClick` the items are buttons that only report their id, and moving to the page
    // is up to the caller.
    return onItemClick ? (
      <button key={item.id} type="button" onClick={() => onItemClick(item.id)} {...props}>
        {content}
      </button>
    ) : (
      <LinkComponent key={item.id} to={item.path} {...props}>
        {content}
      </LinkComponent>
    );
  };

  // Without a handler of its own the press becomes a window event, so a page can react to it
  // without being connected to the bar.
  const pressFab =
    onFabClick ??
    (() =>
      window.dispatchEvent(new Event(isDashboard ? 'dashboard-settings-clicked' : 'fab-clicked')));

  return (
    <nav
      aria-label={t('common.bars.navigation')}
      className="nav-place"
      onClickCapture={({ currentTarget }) => {
        // Read in the capture phase, before the pressed item's own handler can change the page and
        // take the dot away.
        const dot = currentTarget.querySelector('.nav-dot');
        // A bar without an active item clears the old position, so the next dot doesn't glide in
        // from a stale place.
        dotPressed = dot ? leftEdge(dot) : undefined;
      }}
    >
      <div className="nav-bar">
        <div className="nav-half">{navItems.slice(0, middle).map(renderItem)}</div>
        {showFab && (
          <button
            type="button"
            onClick={pressFab}
            aria-label={isDashboard ? t('common.bars.pinned') : t('common.add')}
            className="nav-fab group"
          >
            <Icon
              name={isDashboard ? 'settings' : 'add'}
              size={28}
              className={
                isDashboard ? 'transition-transform duration-300 group-hover:rotate-90' : ''
              }
            />
          </button>
        )}
        {(showFab || navItems.length > middle) && (
          <div className="nav-half">{navItems.slice(middle).map(renderItem)}</div>
        )}
      </div>
    </nav>
  );
}
