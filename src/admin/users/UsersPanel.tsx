/*
 * Shows the number of users, their growth and a searchable list, and opens `ManageUserModal` for
 * the row that was picked. One query brings both the users and the roles, and until it has data a
 * fallback takes the place of the whole content. The search text belongs to the caller; the panel
 * just filters by it. Rows hand their user up through `onOpenManageUser`, and the sheet is mounted
 * only while one is being managed, so its edits end with it.
 */
import { useMemo } from 'react';
import { useTranslation } from '@/core/texts';
import { IconButton } from '@/ui/IconButton';
import { IconTile } from '@/ui/IconTile';
import { QueryFallback } from '@/ui/ListState';
import { LongList } from '@/ui/LongList';
import { Pill } from '@/ui/Pill';
import { SearchInput } from '@/ui/SearchInput';
import { useSheet } from '@/ui/useSheet';
import { useUsers } from '../data/users';
import type { Viewer } from '../rules/tabs';
import { type ConsoleUser, growthSeries, searchUsers } from '../rules/users';
import { AdminStatCard } from '../shared/AdminStatCard';
import { Card, TabPage } from '../shared/layout';
import { Chip, TONES, type Tone } from '../shared/tones';
import { GrowthChart } from './GrowthChart';
import { ManageUserModal } from './ManageUserModal';

interface UsersPanelProps {
  viewer: Viewer;
  search: string;
  onSearchChange: (text: string) => void;
}

export function UsersPanel({ viewer, search, onSearchChange }: UsersPanelProps) {
  const { t } = useTranslation();
  const query = useUsers();
  const [managed, manage, close] = useSheet<ConsoleUser>();
  // Stands above the early return because hooks must run in the same order on every render, hence
  // the empty list until there is data. Typing in the search doesn't compute it again unless the
  // query brings new data.
  const growth = useMemo(() => growthSeries(query.data?.users ?? []), [query.data]);

  const heading = { title: t('admin.dashboard.title'), subtitle: t('admin.dashboard.subtitle') };
  if (!query.data) {
    return (
      <TabPage {...heading}>
        <QueryFallback query={query} />
      </TabPage>
    );
  }

  const { users, roles } = query.data;
  // Only the list narrows with the search: the count and the chart go on showing all users.
  const found = searchUsers(users, search);
  return (
    <TabPage {...heading}>
      <div className="grid gap-3 md:grid-cols-[14rem_1fr]">
        <AdminStatCard icon="group" value={users.length} label={t('admin.dashboard.users')} />
        <Card title={t('admin.dashboard.growth')}>
          <GrowthChart points={growth} />
        </Card>
      </div>
      <Card title={t('admin.dashboard.userList')}>
        <SearchInput
          placeholder={t('admin.dashboard.searchPlaceholder')}
          value={search}
          onChange={onSearchChange}
        />
        {found.length > 0 ? (
          <LongList rows={found} rowHeight={4.75}>
            {(user) => <AdminUserRow user={user} onOpenManageUser={manage} />}
          </LongList>
        ) : (
          <p className="py-6 text-center text-sm text-on-surface-variant">
            {t('adminPage.users.noMatch')}
          </p>
        )}
      </Card>
      {managed && (
        <ManageUserModal user={managed} allRoles={roles} viewer={viewer} onClose={close} />
      )}
    </TabPage>
  );
}

/**
 * From light to heavy, with the index as the weight. A role that isn't listed gets -1 from
 * `indexOf` and so comes after all the others.
 */
const ROLES_BY_WEIGHT = ['beta_tester', 'support', 'admin', 'owner'];
/**
 * Heaviest first: for admin and support it gives 1 - 2 = -1, which puts admin in front.
 */
const byWeight = (one: { name: string }, other: { name: string }) =>
  ROLES_BY_WEIGHT.indexOf(other.name) - ROLES_BY_WEIGHT.indexOf(one.name);
/**
 * Roles without an entry, owner and support among them, take the primary colour.
 */
const ROLE_TONES: Partial<Record<string, Tone>> = { admin: 'error', beta_tester: 'secondary' };

interface AdminUserRowProps {
  user: ConsoleUser;
  onOpenManageUser: (user: ConsoleUser) => void;
}

/**
 * Sorts a copy of the roles, since `sort` works in place and would reorder the list that the user
 * object holds. All pills are drawn, and on a narrow screen those from position `shown` on are
 * hidden by class, with a chip to count them: three roles give two pills and +1, or just +3 beside
 * the suspended chip.
 */
function AdminUserRow({ user, onOpenManageUser }: AdminUserRowProps) {
  const { t } = useTranslation();
  // A phone has room for two chips in a line, and "Suspended" is a long one.
  const shown = user.is_suspended ? 0 : 2;
  return (
    <div className="flex h-full items-center gap-1 border-t border-outline-variant/60 sm:gap-3">
      <div className="max-sm:hidden">
        <IconTile icon="person" color={TONES.neutral} />
      </div>
      <div className="min-w-0 flex-1 items-center gap-3 md:flex">
        <div className="min-w-0 flex-1">
          <p
            className={`truncate leading-tight font-medium ${user.is_suspended ? 'text-on-surface-variant line-through' : ''}`}
          >
            {user.full_name}
          </p>
          <p className="truncate text-sm text-on-surface-variant">{user.email}</p>
        </div>
        <div className="flex gap-1 overflow-hidden">
          {user.is_suspended && <Chip tone="error">{t('admin.dashboard.suspended')}</Chip>}
          {[...user.roles].sort(byWeight).map(({ id, name }, at) => (
            <Pill
              key={id}
              color={TONES[ROLE_TONES[name] ?? 'primary']}
              className={`uppercase max-sm:px-1.5 ${at < shown ? '' : 'max-sm:hidden'}`}
            >
              {t(`adminPage.users.roles.${name as 'admin'}`, name)}
            </Pill>
          ))}
          {user.roles.length > shown && (
            <Chip className="px-1.5 sm:hidden">{`+${user.roles.length - shown}`}</Chip>
          )}
        </div>
      </div>
      <IconButton
        icon="manage_accounts"
        label={t('adminPage.users.manage', { name: user.full_name })}
        title={t('admin.dashboard.manageUser')}
        onPress={() => onOpenManageUser(user)}
      />
    </div>
  );
}
