/*
 * Building blocks for a list of pressable suggestions: a card-like list, a generic row, and a row
 * for a found user that fills the generic one with an avatar, names and an add icon. They hold no
 * state, and a press goes straight to the caller's `onPress`.
 */
import type { ReactNode } from 'react';
import type { useUserSearch } from '@/core/auth/usernames';
import { Icon } from '@/ui/Icon';
import { UserAvatar } from '@/ui/UserAvatar';

/**
 * One element of the search hook's result, taken from its return type so that the row follows the
 * hook. `NonNullable` removes the case where there is no data yet.
 */
type FoundUser = NonNullable<ReturnType<typeof useUserSearch>['data']>[number];

export function Suggestions({ children }: { children: ReactNode }) {
  return (
    <ul className="control-card animate-fade-in divide-y divide-outline-variant/60 overflow-hidden">
      {children}
    </ul>
  );
}

export function Suggestion({ onPress, children }: { onPress: () => void; children: ReactNode }) {
  return (
    <li>
      <button
        type="button"
        onClick={onPress}
        className="flex min-h-12 w-full items-center gap-3 px-3 py-2 text-left text-sm -outline-offset-2 transition-colors hover:bg-surface-container"
      >
        {children}
      </button>
    </li>
  );
}

/**
 * The second line appears for users with a username; without one the row shows the full name
 * alone.
 */
export function UserSuggestion({ user, onPress }: { user: FoundUser; onPress: () => void }) {
  return (
    <Suggestion onPress={onPress}>
      <UserAvatar user={user} size={32} />
      <span className="min-w-0 flex-1">
        <span className="block truncate font-medium">{user.full_name}</span>
        {user.username && (
          <span className="block truncate text-on-surface-variant">@{user.username}</span>
        )}
      </span>
      <Icon name="person_add" size={20} className="text-primary" />
    </Suggestion>
  );
}
