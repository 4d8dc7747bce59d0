/*
 * Shows the focus timer of one task as a sheet: a button for each mode, a ring with the time left,
 * and buttons to start, pause and restart. Counting and saving are left to useFocusTimer; what is
 * drawn follows from the values it returns, and presses go back through its toggle and resetTo.
 * Closing takes a detour: creditUnfinished first tries to save the minutes still owed to the task,
 * and onClose runs when that attempt is over.
 */
import { useTranslation } from '@/core/texts';
import { IconButton } from '@/ui/IconButton';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { ProgressRing } from '@/ui/Progress';
import { Sheet } from '@/ui/Sheet';
import { SheetTitle } from '@/ui/SheetTitle';
import { useRunOnce } from '@/ui/useRunOnce';
import { type FocusTask, TIMER_MODES, useFocusTimer } from './useFocusTimer';

/**
 * Looked up by mode for the pressed button, so a mode added to TIMER_MODES needs its classes here
 * too.
 */
const ACTIVE_COLORS = {
  focus: 'bg-primary text-on-primary',
  short_break: 'bg-teal-600 text-white',
  long_break: 'bg-indigo-600 text-white',
};

/**
 * Drops the fraction, then pads. With 1499 seconds left, 1499 / 60 becomes 24 and 1499 % 60 is 59,
 * shown as 24:59.
 */
const twoDigits = (value: number) => String(Math.floor(value)).padStart(2, '0');

export function PomodoroTimerModal({ task, onClose }: { task: FocusTask; onClose: () => void }) {
  const { t } = useTranslation();
  const timer = useFocusTimer(task);
  // Wraps the whole close, the write included. A failed write doesn't keep the sheet open, as the
  // hook catches the error and offers the retry itself.
  const closing = useRunOnce();

  return (
    <Sheet
      title={<SheetTitle icon="timer">{t('projectsPage.timer.title')}</SheetTitle>}
      subtitle={
        task.text && (
          <span className="line-clamp-1 wrap-anywhere font-medium text-primary">{task.text}</span>
        )
      }
      onClose={() => void closing.run(() => timer.creditUnfinished().then(onClose))}
    >
      <div className="flex flex-wrap gap-1 rounded-2xl bg-surface-container p-1">
        {TIMER_MODES.map((mode) => (
          <button
            key={mode}
            type="button"
            aria-pressed={mode === timer.mode}
            onClick={() => timer.resetTo(mode)}
            className={`min-h-11 flex-auto basis-20 rounded-xl px-1 text-sm font-semibold transition-colors ${mode === timer.mode ? ACTIVE_COLORS[mode] : 'text-on-surface-variant'}`}
          >
            {t(`projectsPage.timer.modes.${mode}`, { n: timer.minutes[mode] })}
          </button>
        ))}
      </div>
      <ProgressRing
        value={timer.elapsedShare}
        max={1}
        size={232}
        thickness={14}
        className={`@container mx-auto my-2 ${timer.mode === 'focus' ? 'text-primary' : 'text-teal-600'}`}
      >
        <span role="timer" className="block text-[21cqw] leading-none font-bold">
          {twoDigits(timer.secondsLeft / 60)}:{twoDigits(timer.secondsLeft % 60)}
        </span>
        <span className="text-sm text-on-surface-variant">
          {t(timer.isRunning ? 'projectsPage.timer.running' : 'projectsPage.timer.paused')}
        </span>
      </ProgressRing>
      <div className="flex flex-wrap items-center justify-center gap-3">
        <PrimaryButton
          icon={timer.isRunning ? 'pause' : 'play_arrow'}
          onClick={timer.toggle}
          className="flex-1 basis-32"
        >
          {t(timer.isRunning ? 'projectsPage.timer.pause' : 'projectsPage.timer.start')}
        </PrimaryButton>
        <IconButton
          icon="restart_alt"
          variant="tonal"
          label={t('projectsPage.timer.restart')}
          onPress={() => timer.resetTo(timer.mode)}
        />
      </div>
    </Sheet>
  );
}
