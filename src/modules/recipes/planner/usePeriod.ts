import { useState } from 'react';
import { addDays, addMonths, startOfWeek } from '@/core/dates';
import { fourWeeksOf } from '../rules/meals';

export type PlanMode = 'weekly' | 'monthly';

/** What the planner shows: one week, or four from the start of a month. Each mode keeps its place. */
export function usePeriod() {
  const [mode, setMode] = useState<PlanMode>('weekly');
  const [week, setWeek] = useState(() => startOfWeek(new Date()));
  const [month, setMonth] = useState(() => new Date());
  const [chosen, choose] = useState(0);
  const weeks = mode === 'weekly' ? [week] : fourWeeksOf(month);

  return {
    mode,
    month,
    /** Their Mondays. */
    weeks,
    chosen,
    choose,
    monday: weeks[chosen] ?? week,
    changeMode(next: PlanMode) {
      setMode(next);
      choose(0);
    },
    move(steps: number) {
      if (mode === 'weekly') setWeek(addDays(week, steps * 7));
      else setMonth(addMonths(month, steps));
      choose(0);
    },
  };
}

export type Period = ReturnType<typeof usePeriod>;
