/*
 * Shows the holder of a reset link that can't be used a dialog with two routes onward: asking for
 * a new link or going back to the login. It takes no props and keeps no state, so whoever renders
 * it decides when it appears.
 */
import { useId } from 'react';
import { useNavigate } from 'react-router';
import { useTranslation } from '@/core/texts';
import { DialogFrame } from '@/ui/dialog/DialogFrame';
import { Icon } from '@/ui/Icon';
import { PrimaryButton } from '@/ui/PrimaryButton';

/** Stays until one of its two ways is taken: there is nothing to do on the page beneath. */
export function ExpiredLink() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  // Each rendered instance gets its own prefix, so its ids can't clash with others on the page.
  // The endings given to the frame must match those on the heading and the paragraph, or the frame
  // would refer to elements that don't exist.
  const id = useId();
  return (
    <DialogFrame labelledBy={`${id}-title`} describedBy={`${id}-text`}>
      <div className="flex flex-col items-center px-6 pt-8 pb-5 text-center">
        <span className="mb-4 flex size-16 items-center justify-center rounded-2xl bg-error/15 text-error">
          <Icon name="timer_off" size={32} />
        </span>
        <h2 id={`${id}-title`} className="text-xl font-bold">
          {t('auth.reset.expiredTitle')}
        </h2>
        <p id={`${id}-text`} className="mt-2 mb-6 text-on-surface-variant">
          {t('auth.reset.expiredDesc')}
        </p>
        <PrimaryButton onClick={() => navigate('/forgot-password')}>
          {t('auth.reset.requestNewLink')}
        </PrimaryButton>
        <button
          type="button"
          onClick={() => navigate('/login')}
          className="mt-2 min-h-11 w-full rounded-full text-sm font-semibold text-primary transition-colors hover:bg-primary/10"
        >
          {t('auth.reset.backToLogin')}
        </button>
      </div>
    </DialogFrame>
  );
}
