/*
 * Looks up the cycle log of one day and shows it read-only, with a button that hands that day to
 * the caller for editing. The date field holds raw text; each render derives a valid day from it,
 * searches the logs for that day, and gives the match to LogSummary or prints a message with the
 * date. Stored flow, mood and symptom values are matched against the lists in the cycle rules
 * before they are translated.
 */
import { useState } from 'react';
import { type DayKey, parseDay } from '@/core/dates';
import { formatDisplayDate } from '@/core/formats';
import { useTranslation } from '@/core/texts';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { TextInput } from '@/ui/TextInput';
import { useToday } from '@/ui/useClock';
import { type CycleLog, FLOW_LEVELS, MOODS, symptomOf } from '../rules/cycle';
import { PanelSection } from './PanelSection';

const FLOW_BADGES = {
  spotting: { label: 'spotting', bg: 'bg-rose-500/10 text-rose-500' },
  light: { label: 'flowLight', bg: 'bg-rose-500/15 text-rose-500' },
  medium: { label: 'flowMedium', bg: 'bg-rose-500/25 text-rose-500' },
  heavy: { label: 'flowHeavy', bg: 'bg-rose-600 text-white' },
  none: { label: 'noFlowLog', bg: 'bg-surface-container-high' },
} as const;

/**
 * Searching FLOW_LEVELS narrows the free string to a known key. Null and unrecognised levels both
 * end up on the 'none' badge, so the lookup can't return undefined.
 */
const flowLabel = (flow: string | null) =>
  FLOW_BADGES[FLOW_LEVELS.find((level) => level === flow) ?? 'none'];

const BADGE = 'rounded-full px-2.5 py-0.5 text-xs font-semibold';

interface CycleHistoryProps {
  logs: CycleLog[];
  onOpenLog: (day: DayKey) => void;
}

export function CycleHistory({ logs, onOpenLog }: CycleHistoryProps) {
  const { t, language } = useTranslation();
  const today = useToday();
  const [typed, setTyped] = useState(today);
  // Text that parseDay rejects falls back to today, so the lookup, the message and the edit button
  // get a usable day even while the field holds something else.
  const day = parseDay(typed) ? typed : today;
  const log = logs.find(({ date }) => date === day);
  return (
    <PanelSection icon="history" title={t('menstrual.logHistoryTitle')}>
      <TextInput
        type="date"
        aria-label={t('calendar.date')}
        value={typed}
        onChange={({ target }) => setTyped(target.value)}
      />
      <div className="space-y-2 rounded-xl bg-surface-container-low p-3 text-sm">
        {log ? (
          <LogSummary log={log} />
        ) : (
          `${t('menstrual.noLogForSelectedDate')} (${formatDisplayDate(day, language)}).`
        )}
      </div>
      <PrimaryButton variant="secondary" icon="edit" onClick={() => onOpenLog(day)}>
        {t('menstrual.logOrEdit')}
      </PrimaryButton>
    </PanelSection>
  );
}

function LogSummary({ log }: { log: CycleLog }) {
  const { t, language } = useTranslation();
  const flow = flowLabel(log.flow_level);
  // A mood id missing from MOODS leaves this undefined, and the stored id is then printed as it
  // is.
  const mood = MOODS.find(({ id }) => id === log.mood);
  // Boolean() around the symptom count matters: React would print the 0 of an empty list as text.
  return (
    <>
      <p className="flex flex-wrap items-center justify-between gap-2 font-semibold">
        {t('calendar.date')}: {formatDisplayDate(log.date, language)}
        <span className={`${BADGE} ${flow.bg}`}>{t(`menstrual.${flow.label}`)}</span>
      </p>
      {log.mood && (
        <p>
          {t('menstrual.moodLabel')}: {mood ? t(`menstrual.${mood.label}`) : log.mood}
        </p>
      )}
      {Boolean(log.symptoms?.length) && (
        <p className="flex flex-wrap items-center gap-1.5">
          {t('menstrual.symptomsLabel')}:
          {log.symptoms?.map((id) => {
            const known = symptomOf(id);
            return (
              <span key={id} className={`${BADGE} bg-surface-container-high`}>
                {known ? t(`menstrual.${known.label}`) : id}
              </span>
            );
          })}
        </p>
      )}
      {log.notes && (
        <p className="whitespace-pre-wrap">
          {t('menstrual.notesLabel')}: <i>{log.notes}</i>
        </p>
      )}
    </>
  );
}
