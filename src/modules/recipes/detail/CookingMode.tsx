/*
 * Leads through a recipe's steps one at a time in a full-screen dialog, with a countdown beside
 * them. `CookingMode` holds the place and whether cooking is finished; the Next button moves the
 * place on and, at the last step, becomes the Finish button, which swaps the steps for
 * `Completion`. `Timer` keeps its own countdown and knows nothing of the steps. Closing is left to
 * the caller through `onClose`.
 */
import { useState } from 'react';
import { formatCountdown } from '@/core/formats';
import { useTranslation } from '@/core/texts';
import { DialogFrame } from '@/ui/dialog/DialogFrame';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { ProgressBar } from '@/ui/Progress';
import { paused } from '@/ui/paused';
import { useCountdown } from '@/ui/useClock';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';
import type { Recipe } from '../rules/recipeMapping';

/**
 * Minutes, while the countdown takes seconds: the button for 5 starts it with 300.
 */
const PRESET_MINUTES = [1, 3, 5, 10, 15, 20];

interface CookingModeProps {
  recipe: Pick<Recipe, 'title' | 'prep_steps'>;
  onClose: () => void;
}

export function CookingMode({ recipe, onClose }: CookingModeProps) {
  const { t } = useTranslation();
  // The place last asked for, which can lie past the end once the recipe gets shorter. Read `step`
  // instead: with place 4 and 3 steps left it is 2, and the buttons count from there, so Previous
  // leads to 1.
  const [place, setPlace] = useState(0);
  // Nothing here sets this back, so after finishing the only way on is to close the dialog.
  const [isFinished, setFinished] = useState(false);
  const total = recipe.prep_steps.length;
  // Another device may shorten the recipe meanwhile.
  const step = Math.max(0, Math.min(place, total - 1));
  // Also true for a recipe without steps, where `step` is 0 and `total - 1` is -1. The button then
  // offers to finish at once, and the progress bar takes the fixed 1 instead of dividing by zero.
  // With 4 steps the bar shows 0.25, 0.5, 0.75 and 1.
  const isLast = step >= total - 1;

  // The key on the inner block makes React build it anew for each step, which replays the
  // animation. The live region around it has no key and stays in the page, so that screen readers
  // can announce the changed text.
  return (
    <DialogFrame placement="full" label={t('recipesPage.cooking.badge')} onClose={onClose}>
      <div className="mx-auto flex min-h-full w-full max-w-3xl flex-col gap-4 px-5 py-4">
        <div className="flex items-center gap-3">
          <Icon name="cooking" size={32} className="text-primary" />
          <div className="min-w-0 flex-1">
            <p className="text-xs font-semibold text-primary">{t('recipesPage.cooking.badge')}</p>
            <h2 className="truncate text-lg font-bold">{recipe.title}</h2>
          </div>
          <IconButton icon="close" label={t('common.close')} onPress={onClose} className="-mr-2" />
        </div>
        <ProgressBar value={isLast ? 1 : (step + 1) / total} max={1} />
        {isFinished ? (
          <Completion recipe={recipe} onClose={onClose} />
        ) : (
          <>
            <div
              aria-live="polite"
              className="flex flex-1 flex-col justify-center py-4 text-center"
            >
              <div key={step} className="animate-rise-in">
                {total > 0 && (
                  <p className="mb-4 font-semibold text-primary">
                    {t('recipesPage.editor.step', { n: step + 1, total })}
                  </p>
                )}
                <p className="text-2xl leading-snug font-semibold whitespace-pre-line md:text-4xl">
                  {recipe.prep_steps[step]?.instruction ?? t('recipesPage.cooking.noSteps')}
                </p>
              </div>
            </div>
            <Timer />
            <div className="sticky bottom-0 -mb-4 flex flex-wrap gap-3 bg-background pt-1 pb-4 *:min-h-16 *:flex-[1_1_8rem] *:px-3">
              <PrimaryButton
                variant="secondary"
                onClick={() => setPlace(step - 1)}
                {...paused(step === 0)}
              >
                <Icon name="chevron_left" size={20} />
                {t('recipesPage.cooking.previous')}
              </PrimaryButton>
              <PrimaryButton
                icon={isLast ? 'check_circle' : 'chevron_right'}
                onClick={() => (isLast ? setFinished(true) : setPlace(step + 1))}
              >
                {t(isLast ? 'recipesPage.cooking.finish' : 'recipesPage.cooking.next')}
              </PrimaryButton>
            </div>
          </>
        )}
      </div>
    </DialogFrame>
  );
}

/**
 * Stands outside the keyed block of `CookingMode`, so a countdown goes on while the user turns the
 * steps. Finishing unmounts it, and its state is lost.
 */
function Timer() {
  const { t } = useTranslation();
  // At 0 seconds the presets are shown; they come back when the time has run out, not only after a
  // reset.
  const { secondsLeft, isRunning, start, pause, reset } = useCountdown(0);
  // Either set of buttons disappears together with the focused one. The number passed is 1 while
  // time is left and 0 otherwise, so it changes just when the sets are swapped and not with every
  // second. The card has a `tabIndex` of -1 so that it can take the focus from code.
  const card = useFocusAfterRemoval<HTMLDivElement>(Number(secondsLeft > 0));
  return (
    <div
      ref={card}
      tabIndex={-1}
      className="control-card flex min-h-44 flex-col justify-center gap-3 p-4 text-center outline-none"
    >
      {secondsLeft > 0 ? (
        <>
          <p role="timer" className="text-[min(3.75rem,20vw)] leading-none font-bold tabular-nums">
            {formatCountdown(secondsLeft)}
          </p>
          <div className="flex flex-wrap gap-3 *:flex-1">
            <PrimaryButton autoFocus onClick={() => (isRunning ? pause() : start())}>
              {t(isRunning ? 'recipesPage.cooking.pause' : 'recipesPage.cooking.resume')}
            </PrimaryButton>
            <PrimaryButton variant="secondary" onClick={() => reset()}>
              {t('recipesPage.cooking.reset')}
            </PrimaryButton>
          </div>
        </>
      ) : (
        <>
          <p className="text-sm text-on-surface-variant">{t('recipesPage.cooking.timer')}</p>
          <div className="grid grid-cols-[repeat(auto-fit,minmax(max(4rem,30%),1fr))] gap-2 md:grid-cols-6">
            {PRESET_MINUTES.map((minutes) => (
              <PrimaryButton
                key={minutes}
                variant="secondary"
                className="px-1 text-sm"
                onClick={() => start(minutes * 60)}
              >
                <Icon name="timer" size={18} className="max-[22rem]:hidden" />
                {minutes} min
              </PrimaryButton>
            ))}
          </div>
        </>
      )}
    </div>
  );
}

/**
 * Takes the place of the steps together with the button that was just pressed, so its own button
 * asks for the focus.
 */
function Completion({ recipe, onClose }: CookingModeProps) {
  const { t } = useTranslation();
  return (
    <div className="flex flex-1 animate-pop-in flex-col items-center justify-center gap-3 text-center">
      <span className="mb-3 flex size-28 items-center justify-center rounded-4xl bg-primary/10 text-primary">
        <Icon name="celebration" size={56} />
      </span>
      <p className="text-sm font-semibold text-primary">{t('recipesPage.cooking.completed')}</p>
      <h3 className="text-3xl font-bold">
        {t('recipesPage.cooking.wellDone')} <Icon name="skillet" size={32} />
      </h3>
      <p className="max-w-full text-on-surface-variant">
        {t('recipesPage.cooking.prepared')} <strong>{recipe.title}</strong>.
      </p>
      <PrimaryButton autoFocus icon="restaurant_menu" className="mt-4 max-w-xs" onClick={onClose}>
        {t('recipesPage.cooking.back')}
      </PrimaryButton>
    </div>
  );
}
