/*
 * Shows the mood and energy of a day and lets the user change them. Neither value is held here: a
 * choice goes up through `onChange` and comes back in the props, and the only state is whether the
 * list of moods is open. `percentOf` is exported so that `ReplaceQuestion` words a level just as
 * the scale does.
 */
import { useRef, useState } from 'react';
import { useTranslation } from '@/core/texts';
import { Collapse } from '@/ui/Collapse';
import { resolveColorStyle } from '@/ui/colors';
import { Icon } from '@/ui/Icon';
import { journalMoods, shownMood } from '../rules/journal';

/**
 * One colour for each level, lowest first, read at `level - 1`: level 1 is red, level 5 green.
 */
const ENERGY_COLORS = ['red', 'amber', 'yellow', 'lime', 'green'];

/**
 * Undefined is accepted because a level outside 1 to 5 finds no entry in `ENERGY_COLORS`.
 */
function tinted(color: string | undefined) {
  const { tint, text } = resolveColorStyle(color);
  return `${tint} ${text}`;
}

interface MoodAndEnergyProps {
  mood: string;
  /** From 1 to 5. */
  energy: number;
  /**
   * Receives only the field that changed, so the parent has to merge it and not replace both.
   */
  onChange: (changes: { mood?: string; energy_level?: number }) => void;
}

export function MoodAndEnergy({ mood, energy, onChange }: MoodAndEnergyProps) {
  const { t } = useTranslation();
  const moodButton = useRef<HTMLButtonElement>(null);
  const [isPicking, setPicking] = useState(false);
  // The list marks its choice by `current.id`, not by `mood`, so the marked mood is the one named
  // on the main button.
  const current = shownMood(mood);

  // Focus goes back to the main button because the pressed one sits in the part that collapses; a
  // keyboard user would otherwise lose their place.
  const pick = (id: string) => {
    onChange({ mood: id });
    setPicking(false);
    moodButton.current?.focus();
  };

  return (
    <div>
      <div className="flex flex-wrap items-center gap-x-4 gap-y-2">
        <button
          ref={moodButton}
          type="button"
          title={t('selfcarePage.journal.changeMood')}
          aria-expanded={isPicking}
          onClick={() => setPicking(!isPicking)}
          className={`flex min-h-11 items-center gap-2 rounded-full px-4 font-semibold ${tinted(current.tone)}`}
        >
          <span aria-hidden className="text-xl">
            {current.emoji}
          </span>
          {t(`selfcarePage.moods.${current.id}`)}
          <Icon name="expand_more" size={20} className={isPicking ? 'rotate-180' : ''} />
        </button>
        <Energy level={energy} onChange={(level) => onChange({ energy_level: level })} />
      </div>
      <Collapse isOpen={isPicking}>
        <div className="grid grid-cols-3 gap-2 pt-3">
          {journalMoods.map(({ id, emoji, tone }) => (
            <button
              key={id}
              type="button"
              aria-pressed={id === current.id}
              onClick={() => pick(id)}
              className={`rounded-xl p-2 text-sm font-medium transition-colors ${id === current.id ? tinted(tone) : 'bg-surface-container hover:bg-surface-container-high'}`}
            >
              <span aria-hidden className="block text-2xl">
                {emoji}
              </span>
              {t(`selfcarePage.moods.${id}`)}
            </button>
          ))}
        </div>
      </Collapse>
    </div>
  );
}

/**
 * Level 3 gives '60%' and level 5 '100%'.
 */
export const percentOf = (level: number) => `${level * 20}%`;

/**
 * The bars up to the level share that level's colour: at level 2 the first two are amber, not red
 * and amber. Only the exact step is `aria-pressed`, so a screen reader hears one choice out of
 * five. The badge turns green from level 4 on, so level 4 has lime bars beside a green badge.
 */
function Energy({ level, onChange }: { level: number; onChange: (level: number) => void }) {
  const { t } = useTranslation();
  const label = t('selfcarePage.journal.energy');
  const filled = resolveColorStyle(ENERGY_COLORS[level - 1]).solid;
  return (
    <fieldset aria-label={label} className="flex min-w-0 flex-1 basis-64 items-center gap-2">
      <span className="text-sm font-medium text-on-surface-variant">{label}</span>
      <div className="flex flex-1">
        {[1, 2, 3, 4, 5].map((step) => (
          <button
            key={step}
            type="button"
            title={percentOf(step)}
            aria-label={percentOf(step)}
            aria-pressed={step === level}
            onClick={() => onChange(step)}
            className="h-11 flex-1 rounded-lg px-0.5"
          >
            <span
              className={`block h-4 rounded-md transition-colors ${step <= level ? filled : 'bg-surface-container-highest'}`}
            />
          </button>
        ))}
      </div>
      <span
        className={`min-w-13 rounded-full py-1 text-center text-xs font-bold tabular-nums ${tinted(level >= 4 ? 'green' : ENERGY_COLORS[level - 1])}`}
      >
        {percentOf(level)}
      </span>
    </fieldset>
  );
}
