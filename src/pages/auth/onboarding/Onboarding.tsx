/*
 * Runs the first-use wizard: slides, theme, modules, notifications and a closing step. Wizard
 * holds all choices, so they outlast the single steps, and writes them in one go when the user
 * finishes or skips. Before the first write it asks the server whether the wizard was completed
 * elsewhere. Onboarding decides from the preferences store whether to show the wizard or the
 * dashboard, and the isFinishing flag keeps the wizard mounted while its own save is under way.
 */
import { useLayoutEffect, useState } from 'react';
import { Navigate, useNavigate } from 'react-router';
import { savePreferences, usePreferencesStore } from '@/core/preferences';
import { applyTheme } from '@/core/preferences/theme';
import type { ModuleId } from '@/core/system/settings';
import { useTranslation } from '@/core/texts';
import { within } from '@/core/within';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { SaveFailed } from '@/ui/SaveButton';
import { useRunOnce } from '@/ui/useRunOnce';
import { Introduction } from './Introduction';
import { ModulesStep } from './ModulesStep';
import { moduleCards } from './modules';
import { NotificationsStep } from './NotificationsStep';
import { ThemeStep } from './ThemeStep';
import { WizardStep } from './WizardStep';

const PATIENCE_MS = 3000;

/**
 * Whether the user has finished the wizard on another device while it stood open here. If the server doesn't
 * answer, what this device knows counts.
 */
async function isDoneElsewhere() {
  // Without a user or a connection there is nothing to wait for, and the stored value is used
  // directly.
  const { userId, fetchPreferences } = usePreferencesStore.getState();
  if (userId && navigator.onLine) await within(PATIENCE_MS, fetchPreferences(userId));
  // Read from the store again, because the state taken above is a snapshot from before the fetch.
  // A missing value counts as not done.
  return usePreferencesStore.getState().preferences.hasCompletedOnboarding === true;
}

/** Shows the choice before it is stored; leaving the wizard shows what is stored. */
function useThemePreview(theme: 'dark' | 'light') {
  // Subscribing makes the effect run again after each change of the preferences, which would
  // otherwise leave their theme on screen in place of the chosen one.
  const { preferences } = usePreferencesStore();
  // biome-ignore lint/correctness/useExhaustiveDependencies: reading the preferences applies their theme
  useLayoutEffect(() => {
    applyTheme(theme);
    // Reads the store at the moment of leaving, so a theme saved in the meantime is the one
    // applied. It also runs before each new preview, but layout effects finish before the browser
    // paints, so the switch doesn't flicker.
    return () => applyTheme(usePreferencesStore.getState().preferences.theme);
  }, [theme, preferences]);
}

/** Whoever is through with the wizard, here or elsewhere, doesn't get to overwrite their choices. */
export default function Onboarding() {
  const isDone = usePreferencesStore(({ preferences }) => preferences.hasCompletedOnboarding);
  // The store says "done" before the server does, and the wizard stays to report a failure.
  const [isFinishing, setIsFinishing] = useState(false);
  if (isDone && !isFinishing) return <Navigate to="/dashboard" replace />;
  return <Wizard isFinishing={isFinishing} onFinish={() => setIsFinishing(true)} />;
}

function Wizard({ isFinishing, onFinish }: { isFinishing: boolean; onFinish: () => void }) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const [step, setStep] = useState(0);
  const [slide, setSlide] = useState(0);
  const [dark, setDark] = useState(false);
  // Starts with every card's id, including modules that staff switched off. The user can't unpick
  // those, so they stay in the saved list.
  const [chosen, setChosen] = useState(() => moduleCards.map(({ id }) => id));
  const { run, isRunning, hasFailed } = useRunOnce();
  const theme = dark ? 'dark' : 'light';
  useThemePreview(theme);

  // Adding puts the id at the end, so this list is in order of clicking; save restores the order
  // of the cards.
  const toggle = (id: ModuleId) =>
    setChosen((now) => (now.includes(id) ? now.filter((other) => other !== id) : [...now, id]));

  const save = async () => {
    // Returning is enough here: the store now says done and isFinishing is still false, so
    // Onboarding redirects. A retry skips the check, because the failed attempt may have set the
    // store to done already and the choices would never be saved.
    if (!isFinishing && (await isDoneElsewhere())) return;
    // Must come before saving. Otherwise the store's early "done" would redirect and unmount the
    // wizard, and a failure would go unseen.
    onFinish();
    await savePreferences({
      hasCompletedOnboarding: true,
      theme,
      dashboard_modules: moduleCards.map(({ id }) => id).filter((id) => chosen.includes(id)),
    });
    // Reached after a successful save. Replacing the entry keeps the back button from returning to
    // the wizard.
    await navigate('/dashboard', { replace: true });
  };
  const finish = () => void run(save);

  // Skipping is the same as finishing: it saves whatever has been chosen so far, or the defaults.
  // The step number isn't bounded here; the closing step gets none of these handlers, so nothing
  // leads past the end.
  const ways = {
    onNext: () => setStep(step + 1),
    onBack: () => setStep(step - 1),
    onSkip: finish,
  };
  // The place in this array is the step number, from 0 to 4. All elements are created on each
  // render but one is mounted, and the differing keys make React build each step afresh.
  const steps = [
    <Introduction key="slides" {...ways} at={slide} onMove={setSlide} />,
    <ThemeStep key="theme" {...ways} dark={dark} onChoose={setDark} />,
    <ModulesStep key="modules" {...ways} chosen={chosen} onToggle={toggle} />,
    <NotificationsStep key="notifications" {...ways} />,
    <WizardStep
      key="finished"
      progress={t('onboarding.finishedStep')}
      icon="celebration"
      title={t('onboarding.finishedTitle')}
      text={t('onboarding.finishedDesc')}
      footer={
        <PrimaryButton icon="rocket_launch" loading={isRunning} onClick={finish}>
          {t('onboarding.finishBtn')}
        </PrimaryButton>
      }
    />,
  ];

  // The failure notice sits outside the steps, since saving can be started by skipping as well as
  // from the last step.
  return (
    <main className="min-h-dvh bg-background bg-linear-to-b from-primary/10 to-40% text-on-surface">
      <div className="mx-auto flex min-h-dvh w-full max-w-lg flex-col px-5 pt-[calc(1rem+env(safe-area-inset-top))] pb-[calc(1.5rem+env(safe-area-inset-bottom))]">
        {steps[step]}
        {hasFailed && <SaveFailed />}
      </div>
    </main>
  );
}
