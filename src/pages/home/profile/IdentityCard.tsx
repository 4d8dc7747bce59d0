/*
 * Shows the picture, the name and the user name with a copy button. The names come from the
 * caller, while the picture is read from the shared profile and changed here on its own: a chosen
 * file is checked and uploaded at once, without waiting for a form to be saved.
 */
import { showError, showToast } from '@/core/notices/toast';
import { copyText } from '@/core/platform/clipboard';
import { useTranslation } from '@/core/texts';
import { useProfile } from '@/ui/chrome/profile';
import { FileChooser } from '@/ui/FileChooser';
import { IconButton } from '@/ui/IconButton';
import { UserAvatar } from '@/ui/UserAvatar';
import { AVATAR_TYPES, MAX_AVATAR_BYTES, useUploadAvatar } from './account';

export function IdentityCard({ name, username }: { name?: string; username: string }) {
  const { t } = useTranslation();
  const copy = async () => {
    try {
      // The prop has no @, so it is added for the copied text as it is for the display.
      await copyText(`@${username}`);
      showToast({ message: t('profile.usernameCopied', { name: username }), icon: 'content_copy' });
    } catch {
      showError(t('profile.copyFailed'));
    }
  };

  return (
    <section className="control-card flex flex-col items-center gap-3 p-6">
      <Photo />
      <h2 className="text-center text-xl font-bold wrap-anywhere">{name}</h2>
      {username && (
        <p className="flex max-w-full items-center rounded-full bg-surface-container pl-4 text-sm font-semibold">
          <span className="truncate">@{username}</span>
          <IconButton
            icon="content_copy"
            size={18}
            label={t('profile.copyUsername')}
            onPress={copy}
          />
        </p>
      )}
    </section>
  );
}

function Photo() {
  const { t } = useTranslation();
  const profile = useProfile();
  const upload = useUploadAvatar();

  const change = (file: File) => {
    // The accept attribute only guides the file picker, so the type is checked again here. A file
    // whose type the browser can't tell has an empty type and is refused too.
    if (!AVATAR_TYPES.includes(file.type)) return showError(t('profile.avatarError'));
    // This measures the chosen file, before the upload compresses it. A picture of exactly
    // 2,097,152 bytes passes; one byte more is refused, even if compressing would have made it
    // smaller.
    if (file.size > MAX_AVATAR_BYTES) {
      return showToast({ message: t('profile.avatarTooLarge'), icon: 'warning', type: 'warning' });
    }
    // While this runs, isPending disables the button, so it can't start a second upload.
    upload.mutateAsync(file).then(
      () => showToast({ message: t('profile.avatarUpdated'), icon: 'check_circle' }),
      () => showError(t('profile.avatarError')),
    );
  };

  return (
    <div className="relative">
      <UserAvatar user={profile} size={96} />
      <FileChooser accept={AVATAR_TYPES.join()} onChoose={change}>
        {(choose) => (
          <IconButton
            icon={upload.isPending ? 'progress_activity' : 'photo_camera'}
            size={20}
            variant="filled"
            label={t(upload.isPending ? 'profile.avatarUploading' : 'profile.changePhoto')}
            disabled={upload.isPending}
            onPress={choose}
            className="absolute -right-3 -bottom-2 border-4 border-surface disabled:*:animate-turn"
          />
        )}
      </FileChooser>
    </div>
  );
}
