/*
 * Asks a signed-in user to accept the current terms and privacy policy before going on. The reader
 * can switch between the two documents, but one button accepts both. Accepting stores the version
 * and the times in the user's row, and only after that succeeds is `onAccept` called; a failure
 * shows a message above the buttons and leaves the page open. Declining signs the user out.
 */
import { useState } from 'react';
import { signOut } from '@/core/auth/signOut';
import { must, useUserMutation } from '@/core/data';
import { db } from '@/core/data/database';
import { readSetting, readVersion, useSystemSettings } from '@/core/system/settings';
import { useTranslation } from '@/core/texts';
import { defaultLegalDocs } from '@/pages/public/legal/defaultLegalDocs';
import { useLegalText } from '@/pages/public/legal/legalTexts';
import { noteFocus } from '@/shell/PageTransition';
import { Icon } from '@/ui/Icon';
import { LanguageSelect } from '@/ui/LanguageSelect';
import { OptionPicker } from '@/ui/OptionPicker';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { useRunOnce } from '@/ui/useRunOnce';
import { AuthMessage } from './AuthMessage';
import { LegalArticle } from './LegalArticle';

/**
 * Records acceptance of the version in the system settings or, if they hold no legal documents, of
 * the built-in ones. Documents whose version reads as zero or nothing count as version 1, so a
 * usable number is stored in any case. Refreshing 'user' afterwards replaces the cached data that
 * still has the old version.
 */
function useAcceptance() {
  const docs = readSetting(useSystemSettings().data, 'legal_docs');
  const version = docs ? readVersion(docs.version) || 1 : defaultLegalDocs.version;
  return useUserMutation(
    (userId) => {
      // Taken once, so that both documents carry exactly the same time.
      const now = new Date().toISOString();
      // An update that matches no row is no error by itself. Asking for the id back with
      // `single()` makes it one, so that acceptance can't seem stored when nothing was written.
      return must(
        db
          .from('app_users')
          .update({
            accepted_terms_version: version,
            accepted_terms_at: now,
            accepted_privacy_at: now,
          })
          .eq('id', userId)
          .select('id')
          .single(),
      );
    },
    { refreshes: ['user'] },
  );
}

export default function AcceptTerms({ onAccept }: { onAccept: () => void }) {
  const { t } = useTranslation();
  // Only selects what is displayed. It has no influence on what is accepted, and as the `key` of
  // the article it makes React mount a new one for each document.
  const [shown, setShown] = useState<'terms' | 'privacy'>('terms');
  const text = useLegalText(shown, 'Using default legal docs fallback:');
  const acceptance = useAcceptance();
  const leaving = useRunOnce();
  // The reader is probably far down in a long text. Scrolling up first keeps the next page from
  // opening at that position.
  const open = () => {
    scrollTo(0, 0);
    onAccept();
  };
  // Either action blocks both buttons, so nobody can sign out while the acceptance is being
  // stored, or accept while signing out. The loading state belongs to accepting alone.
  const isBusy = acceptance.isPending || leaving.isRunning;

  return (
    <div ref={noteFocus} className="flex min-h-dvh flex-col bg-background text-on-surface">
      <main className="mx-auto w-full max-w-3xl flex-1 px-4 pt-[calc(1rem+env(safe-area-inset-top))] pb-6">
        <div className="flex items-start justify-between">
          <span className="flex size-14 items-center justify-center rounded-2xl bg-primary/10 text-primary">
            <Icon name="gavel" size={28} />
          </span>
          <LanguageSelect />
        </div>
        <p className="mt-5 text-xs font-bold tracking-wide text-primary">
          {t('legal.mandatoryUpdate')}
        </p>
        <h1 className="mt-1 text-2xl font-bold sm:text-3xl">{t('legal.updateTitle')}</h1>
        <p className="mt-2 mb-6 text-on-surface-variant">{t('legal.updateSubtitle')}</p>
        <OptionPicker
          variant="segments"
          ariaLabel={t('legal.updateTitle')}
          value={shown}
          onChange={setShown}
          options={[
            { value: 'terms', label: t('appInfo.terms'), icon: 'description' },
            { value: 'privacy', label: t('appInfo.privacy'), icon: 'verified_user' },
          ]}
        />
        <LegalArticle key={shown} content={text} />
      </main>
      <footer className="sticky bottom-0 z-30 border-t border-outline-variant/60 bg-surface px-4 pt-3 pb-[calc(0.75rem+env(safe-area-inset-bottom))]">
        <div className="mx-auto max-w-3xl space-y-3">
          {acceptance.error && (
            <AuthMessage>{`${t('legal.updateError')}: ${acceptance.error.message}`}</AuthMessage>
          )}
          <div className="flex flex-col gap-2 sm:flex-row-reverse">
            <PrimaryButton
              icon="check_circle"
              loading={acceptance.isPending}
              disabled={isBusy}
              onClick={() => acceptance.mutate(undefined, { onSuccess: open })}
            >
              {t('legal.accept')}
            </PrimaryButton>
            <PrimaryButton
              variant="secondary"
              disabled={isBusy}
              onClick={() => void leaving.run(signOut)}
            >
              {t('legal.decline')}
            </PrimaryButton>
          </div>
        </div>
      </footer>
    </div>
  );
}
