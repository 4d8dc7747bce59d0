/*
 * Shows the avatar, name and email of the profile, with a button that leads to the page for
 * editing it.
 */
import { useNavigate } from 'react-router';
import { useTranslation } from '@/core/texts';
import { useProfile } from '@/ui/chrome/profile';
import { IconButton } from '@/ui/IconButton';
import { UserAvatar } from '@/ui/UserAvatar';

export function ProfileCard() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  // An empty full_name counts as none, and the part of the email before the @ takes its place.
  // Without an email either, the heading stays empty.
  const profile = useProfile();
  return (
    <section className="control-card flex flex-wrap items-center gap-4 p-4">
      <UserAvatar user={profile} size={64} />
      <div className="min-w-0 grow basis-24">
        <h2 className="truncate text-lg font-bold">
          {profile.full_name || profile.email?.split('@')[0]}
        </h2>
        <p className="truncate text-sm text-on-surface-variant">{profile.email}</p>
      </div>
      <IconButton
        icon="edit"
        variant="tonal"
        label={t('settings.editProfile')}
        onPress={() => navigate('/edit-profile')}
      />
    </section>
  );
}
