import { useLocation } from 'react-router';
import { BottomNavBar } from './BottomNavBar';
import { type NavItem, useNavItems } from './navItems';

interface BottomNavProps {
  customItems?: NavItem[];
  activeItemId?: string;
  onItemClick?: (id: string) => void;
  /** Only has an effect when the page passes its own items. */
  hideFabCustom?: boolean;
}

/** The bar at the end of every page, with the room that it takes from the page's content. */
export function BottomNav({ customItems, hideFabCustom = false, ...bar }: BottomNavProps) {
  const { pathname } = useLocation();
  const ownItems = useNavItems();
  return (
    <>
      <div className="nav-room" />
      <BottomNavBar
        {...bar}
        navItems={customItems ?? ownItems}
        activePath={pathname}
        showFab={customItems ? !hideFabCustom : pathname !== '/settings'}
        isDashboard={!customItems && pathname === '/dashboard'}
      />
    </>
  );
}
