/*
 * Shows a user's picture in a round frame, or their initials on a colour of their own when there
 * is no picture or it fails to load.
 */
import { useState } from 'react';
import { type AvatarUser, avatarColor, initialsOf } from './avatar';

interface UserAvatarProps {
  user?: AvatarUser | null;
  /** Width and height in px. */
  size?: number;
  className?: string;
}

export function UserAvatar({ user, size = 40, className = '' }: UserAvatarProps) {
  // Holds the address that failed, not a mere flag, so a user with another picture gets a fresh
  // attempt without a reset.
  const [broken, setBroken] = useState<string>();
  const initials = initialsOf(user);
  const picture = user?.avatar_url;
  const frame = `shrink-0 rounded-full border border-outline-variant/60 ${className}`;

  if (picture && picture !== broken) {
    return (
      <img
        src={picture}
        alt={initials}
        width={size}
        height={size}
        style={{ width: size, height: size }}
        onError={() => setBroken(picture)}
        className={`object-cover ${frame}`}
      />
    );
  }
  return (
    <span
      role="img"
      aria-label={initials}
      style={{ width: size, height: size, fontSize: size * 0.38 }}
      className={`inline-flex items-center justify-center font-bold select-none ${avatarColor(user)} ${frame}`}
    >
      {initials}
    </span>
  );
}
