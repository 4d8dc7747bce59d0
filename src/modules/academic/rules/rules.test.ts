/*
 * Pins down the academic rules as tables of inputs and expected results, from typed numbers up to
 * whole grade forecasts. Small builders supply just the fields that the rules read. Where a rule
 * depends on the time, the test passes in a fixed moment, so the result doesn't change with the
 * day it runs. Many rows sit right on a limit, such as a rounded half or the last day, and show
 * which side it belongs to.
 */
import { describe, expect, it } from 'vitest';
import { formatTime12h, parseLocalDate } from './dates';
import {
  computeNeededGrade,
  faultOfCuts,
  gpaEquivalent,
  passedCredits,
  readScale,
  semesterGpa,
  simulateTarget,
  standingOf,
} from './grades';
import { fixed, readNumber } from './numbers';
import { percentDone, projectStatusBucket, readState, withMembers } from './projects';
import { downloadNameOf, extractStoragePath, getResourceFileMeta, webAddressOf } from './resources';
import { generateClassSessions, reminderIdOf, sortScheduleByDay, weeklySlotsOf } from './schedule';
import { daysUntilPurge, isDueForPurge, semesterProgress } from './semesters';

/**
 * Cuts belong to subject 'a' unless a test names another.
 */
const cut = (weight: number, average: number | null, subject_id = 'a') => ({
  weight,
  average,
  subject_id,
});
/**
 * Takes one argument on purpose: `map` also passes the index, which `cut` itself would read as the
 * grade.
 */
const ungraded = (weight: number) => cut(weight, null);
const slot = (day: number | string, startTime = '08:00') => ({ day, startTime, endTime: '10:00' });

describe('typed and shown values', () => {
  it.each([
    ['4,5', 4.5],
    [' 4.5 ', 4.5],
    ['.5', 0.5],
    ['', Number.NaN],
    ['4.5.1', Number.NaN],
    ['4x', Number.NaN],
  ])('reads "%s" as %d', (text, number) => expect(readNumber(text)).toBe(number));

  it('rounds halves up, reads days as local and shows twelve hours', () => {
    expect([4.35, 1.45, 2.94].map((value) => fixed(value, 1))).toEqual(['4.4', '1.5', '2.9']);
    // Only the leading day counts. Read as an instant, this text would fall on 2 March anywhere
    // east of Greenwich by half an hour or more.
    expect(parseLocalDate('2026-03-01T23:30:00Z')).toEqual(new Date(2026, 2, 1));
    expect(['', 'soon'].map(parseLocalDate)).toEqual([null, null]);
    // Hour 0 reads as 12 AM because `0 % 12` is replaced by 12; seconds are dropped.
    expect(['14:30:00', '00:05', null].map(formatTime12h)).toEqual(['2:30 PM', '12:05 AM', '']);
  });
});

describe('schedules', () => {
  it('holds a class on every matching day, both ends included, at its local time', () => {
    // The day may be a text or a number. The Wednesday slot has no start time and must yield no
    // session.
    const schedule = [{ ...slot('1'), location: '', classroom: 'B2' }, slot(3, '')];
    const sessions = generateClassSessions('a', '2026-03-02', '2026-04-06', schedule, 0);
    // Both limits are Mondays, which makes six sessions. Day 37 of March rolls over to 6 April.
    expect(sessions.map(({ start_time }) => new Date(start_time))).toEqual(
      [2, 9, 16, 23, 30, 37].map((day) => new Date(2026, 2, day, 8)),
    );
    // An empty location falls back to the classroom, and 0 minutes of notice is stored as null.
    expect(sessions[0]).toMatchObject({ location: 'B2', notification_minutes: null });
    // A range that ends before it starts, or has no end, holds no classes.
    expect(generateClassSessions('a', '2026-03-09', '2026-03-02', schedule, 5)).toEqual([]);
    expect(generateClassSessions('a', '2026-03-02', null, schedule, 5)).toEqual([]);
  });

  it('runs from Monday to Sunday', () => {
    // Sunday is day 0 but comes last, even with the earliest hour. Days 1 and '1' are equal, so
    // the start time decides between them.
    const sorted = [slot(1), slot('1', '10:00'), slot(6), slot(0, '07:00')];
    expect(sortScheduleByDay(sorted.toReversed())).toEqual(sorted);
  });

  it('rebuilds an empty schedule from weekly sessions, never from dated ones', () => {
    const weekly = {
      subject_id: 'a',
      day_of_week: 1,
      start_time: '08:00:00',
      end_time: '10:00:00',
      classroom: null,
    };
    // A duplicate, another subject's session and a dated one: only one slot may remain.
    const sessions = [
      weekly,
      weekly,
      { ...weekly, subject_id: 'b', day_of_week: 2 },
      { ...weekly, day_of_week: null, start_time: '2026-03-02T13:00:00.000Z' },
    ];
    expect(weeklySlotsOf({ id: 'a', schedule: [] }, sessions)).toEqual([
      { ...slot(1), classroom: '' },
    ]);
    // A schedule that has slots wins over the sessions.
    expect(weeklySlotsOf({ id: 'a', schedule: [slot(5)] }, sessions)).toEqual([slot(5)]);
  });

  it('keeps the ids of reminders that devices already hold', () => {
    // A fixed number, since a changed calculation would no longer match the ids already on
    // devices.
    expect(reminderIdOf({ start_time: 'abc' })).toBe(96354);
  });
});

describe('grades', () => {
  it('counts what is graded, a typed 0 included, and nothing else', () => {
    const rest = [20, 20, 20, 20].map(ungraded);
    const figuresOf = (cuts: ReturnType<typeof cut>[]) => {
      const { graded, average, accumulated, evaluated, remaining } = standingOf(cuts);
      return [graded.length, average, accumulated, evaluated, remaining];
    };
    // A 5 that weighs 20 % averages 5 but adds only 5 × 20 / 100 = 1 to the final grade.
    expect(figuresOf([cut(20, 5), ...rest])).toEqual([1, 5, 1, 20, 80]);
    expect(figuresOf([cut(20, 0), ...rest])).toEqual([1, 0, 0, 20, 80]);
    expect(figuresOf(rest)).toEqual([0, null, 0, 0, 100]);
    const subjects = [
      { id: 'a', credits: 3 },
      { id: 'b', credits: 3 },
    ];
    const grades = [cut(20, 5), ...rest, ...rest.map((one) => ({ ...one, subject_id: 'b' }))];
    // Subject b has nothing graded and is left out instead of pulling the GPA down to half.
    expect(semesterGpa(subjects, grades, 5)).toBe('4.00');
    // The subject isn't passed with its first grade.
    expect(passedCredits(subjects, grades, 3)).toBe(0);
  });

  // In the fourth row, 2 × 30 + 4 × 20 = 140 gives an average of 140 / 50 = 2.8 and 1.4 points so
  // far. The missing 1.6 over the remaining 50 % needs 3.2. A need above the scale is shown as its
  // maximum, and with no weight left it is null.
  it.each([
    ['0.0 - 5.0', [], null, '3.0', 100, true],
    ['0 - 100', [ungraded(20)], null, '60.0', 100, true],
    ['0 - 100', [cut(20, 0)], '0.0', '75.0', 80, false],
    ['0.0 - 5.0', [cut(30, 2), cut(20, 4)], '2.8', '3.2', 50, false],
    ['0.0 - 5.0', [cut(80, 1)], '1.0', '5.0', 20, false],
    ['0.0 - 10.0', [cut(50, 5), ungraded(50)], '5.0', '7.0', 50, false],
    ['0 - 100', [cut(50, 20)], '20.0', '100.0', 50, false],
    ['0 - 100', [cut(33.3, 60), cut(33.3, 60), cut(33.4, 60)], '60.0', null, 0, true],
    ['0.0 - 5.0', [cut(40, 2.955)], '3.0', '3.0', 60, true],
    ['0.0 - 5.0', [cut(40, 2.94)], '2.9', '3.0', 60, false],
    ['0.0 - 10.0', [cut(20, 5.95), ungraded(100)], '6.0', '6.0', 83.33, true],
  ])(
    'on %s, %j stands at %s and needs %s',
    (scale, cuts, currentAvg, neededGrade, remainingWeight, isPassing) => {
      expect(computeNeededGrade(cuts, readScale(scale))).toMatchObject({
        currentAvg,
        neededGrade,
        remainingWeight,
        isPassing,
      });
    },
  );

  it('says when no grade is enough any more', () => {
    const isOutOfReach = (cuts: Parameters<typeof computeNeededGrade>[0]) =>
      computeNeededGrade(cuts, readScale('0.0 - 5.0')).isOutOfReach;
    // 0.9 points so far and at most 5 × 40 % = 2 more make 2.9, just short of 3.0.
    expect(isOutOfReach([cut(30, 0), cut(30, 3), ungraded(40)])).toBe(true);
    expect(isOutOfReach([cut(40, 0), cut(10, 5), ungraded(50)])).toBe(false);
    // Nothing is left to grade, so this is a failed subject and not one out of reach.
    expect(isOutOfReach([cut(100, 1)])).toBe(false);
    // A 5 in the rest makes 2.96, which is shown as 3.0.
    expect(isOutOfReach([cut(60, 1.6), ungraded(40)])).toBe(false);
    // Above 100 % everything counts less, also what is left.
    expect(isOutOfReach([cut(30, 0), cut(30, 3), ungraded(60)])).toBe(false);
  });

  it.each([5, 10, 100])('gives the same GPA and credits on a scale up to %d', (max) => {
    // Turns a grade out of five into the same share of the scale under test.
    const on = (fifths: number) => (fifths * max) / 5;
    const cuts = [cut(40, on(4)), cut(20, on(3))];
    // The average is 220 / 60 = 3.67 out of 5, which is 2.93 out of 4.
    expect(gpaEquivalent(standingOf(cuts).average, max)).toBe('2.93');

    const subjects = [
      { id: 'a', credits: 0 },
      { id: 'b', credits: 1 },
      { id: 'ungraded', credits: 9 },
    ];
    // Subject a averages 3.0 and its 0 credits count as 3; b averages 2 with 1 credit. That makes
    // 11 / 4 = 2.75 out of 5, or 2.20. Only a passes, and the subject without cuts affects neither
    // figure.
    const grades = [cut(10, on(2.9)), cut(10, on(3.1)), cut(90, on(2), 'b')];
    expect(semesterGpa(subjects, grades, max)).toBe('2.20');
    expect(passedCredits(subjects, grades, readScale(`0 - ${max}`).passMark)).toBe(3);
  });

  // The first cuts have earned 2.2 points with 40 % left: a target of 3 needs 0.8 / 0.4 = 2, and a
  // target of 5 would need 7, which stays uncapped to show how far off it is. With 1.6 at 60 %,
  // the 5.1 needed is capped at 5, because 2.96 is shown as 3.0.
  it.each([
    [[cut(40, 4), cut(20, 3)], 3, 'needed', 2],
    [[cut(40, 4), cut(20, 3)], 5, 'unachievable', 7],
    [[cut(40, 4), cut(20, 3)], 2.2, 'passed', 0],
    [[cut(100, 2)], 3, 'completed', 0],
    [[cut(100, 3), cut(40, 3)], 4, 'completed', 0],
    [[cut(20, 4), ungraded(80)], 3, 'needed', 2.75],
    [[cut(30, 0), cut(30, 3), ungraded(40)], 3, 'unachievable', 5.25],
    [[cut(30, 0), cut(30, 3), ungraded(60)], 3, 'needed', 4.5],
    [[cut(25, 0), ungraded(75)], 3, 'needed', 4],
    [[cut(60, 1.6), ungraded(40)], 3, 'needed', 5],
    [[cut(100, 2.955)], 3, 'passed', 0],
  ])('simulates %j for a target of %d', (cuts, target, outcome, needed) => {
    expect(simulateTarget(cuts, target, 5)).toMatchObject({ outcome, needed });
  });

  // The weight is checked first, so -10 is refused although it would bring 110 back to 100. A new
  // line may lack its grade, but not its title or weight.
  it.each([
    ['30', '', ['', '', ''], undefined],
    ['100', '5.1', ['', '', ''], 'range'],
    ['100', 'four', ['', '', ''], 'range'],
    ['110', '4', ['Bonus', '-10', '4'], 'weight'],
    ['80', '4', ['Final', '20', ''], undefined],
    ['80', '4', ['Final', '', '4'], 'incomplete'],
    ['80', '4', ['', '20', ''], 'incomplete'],
  ] as const)(
    'checks a cut of %s%% at "%s" beside the new line %j',
    (weight, grade, added, fault) => {
      // The stored line has no title, which is tolerated because only new lines are checked for
      // being half filled.
      const lines = [
        { id: 'stored', title: '', weight, grade },
        { id: 'new', title: added[0], weight: added[1], grade: added[2] },
      ];
      expect(faultOfCuts(lines, 5, ({ id }) => id === 'new')).toBe(fault);
    },
  );
});

describe('semesters', () => {
  const now = Date.parse('2026-06-30T12:00:00Z');
  const ago = (days: number) => new Date(now - days * 86_400_000).toISOString();

  // The 30 days run from the later of updated_at and archived_at: 1 and 200 days ago leave 29.
  // created_at stands in when both are absent. At exactly 30 days the count is 0, but the purge is
  // due only after that.
  it.each([
    [{ updated_at: ago(22) }, 8, false],
    [{ updated_at: ago(30) }, 0, false],
    [{ updated_at: ago(30.05) }, 0, true],
    [{ updated_at: ago(200), archived_at: ago(0) }, 30, false],
    [{ updated_at: ago(1), archived_at: ago(200) }, 29, false],
    [{ created_at: ago(31) }, 0, true],
    [{ updated_at: ago(200), is_archived: false }, 0, false],
  ])('counts down for %j', (times, days, isDue) => {
    // The row is spread last so that it can override is_archived.
    const semester = { is_archived: true, ...times };
    expect([daysUntilPurge(semester, now), isDueForPurge(semester, now)]).toEqual([days, isDue]);
  });

  // From 10 June to 20 July, 20.5 of 40 days have passed by noon, which is 51 %. The 40 days round
  // up to 6 weeks, of which the third is running. Before the start it is week 1 at 0 %.
  it.each([
    ['2026-07-01', '2026-11-01', 1, 18, 0],
    ['2026-06-10', '2026-07-20', 3, 6, 51],
    // The 18th of 18 weeks, from Monday to Friday.
    ['2026-03-02', '2026-07-03', 18, 18, 98],
    ['2026-06-30', '2026-07-07', 1, 1, 7],
    ['2026-05-01', '2026-06-01', 5, 5, 100],
    ['2026-06-01', '2026-05-01', 7, 16, 40],
  ])('from %s to %s is in week %d of %d at %d%%', (start_date, end_date, week, weeks, percent) => {
    // The stored figures appear only in the last row, where the end lies before the start.
    const semester = { start_date, end_date, total_weeks: 16, current_week: 7, progress: 40 };
    // Local noon is on 30 June in whatever time zone the test runs, unlike `now`, which is noon in
    // UTC.
    const noon = new Date(2026, 5, 30, 12).getTime();
    expect(semesterProgress(semester, noon)).toEqual({ weeks, week, percent });
  });
});

describe('projects', () => {
  // At 20:00 a project that ends at 20:00 isn't overdue yet. Two days ahead is still upcoming,
  // three is pending. Either sign of completion outweighs a past date.
  it.each<[string | null, object, string]>([
    ['2026-03-27', {}, 'overdue'],
    ['2026-03-28', {}, 'upcoming'],
    ['2026-03-28', { due_time: '10:00:00' }, 'overdue'],
    ['2026-03-28', { due_time: '19:00:00', end_time: '20:00:00' }, 'upcoming'],
    ['2026-03-29', { due_time: '10:00:00' }, 'upcoming'],
    ['2026-03-30', {}, 'upcoming'],
    ['2026-03-31', {}, 'pending'],
    [null, { status: 'in_progress' }, 'pending'],
    ['2026-03-01', { status: 'completed' }, 'completed'],
    ['2026-03-01', { progress: 50, is_completed: true }, 'completed'],
    ['2026-03-01', { progress: 100, is_completed: false }, 'completed'],
  ])('due %s with %j is %s on 28 March at 20:00', (due_date, stored, bucket) => {
    // The filled-in state is spread after the stored values, so a mere status of 'completed' also
    // brings its progress of 100.
    const project = { ...stored, ...readState(stored), due_date };
    expect(projectStatusBucket(project, new Date(2026, 2, 28, 20))).toBe(bucket);
  });

  // Two of three subtasks make 67 and beat the 50 that was set; none of three leaves the 50 alone.
  // At 100 the open subtask no longer matters.
  it.each([
    [0, [], 0],
    [50, [], 50],
    [0, [true, true], 100],
    [50, [false, false, false], 50],
    [50, [true, true, false], 67],
    [100, [false], 100],
  ])('at %d with the subtasks %j is done to %d%%', (progress, subtasks, percent) => {
    const project = {
      ...readState({ progress }),
      subtasks: subtasks.map((is_completed) => ({ is_completed })),
    };
    expect(percentDone(project)).toBe(percent);
  });

  it('adds every member that is typed, once', () => {
    expect(['@ben', '', 'Eva, Leo,Eva,', 'Leo'].reduce(withMembers, ' Ana ,, @ben')).toBe(
      'Ana, @ben, Eva, Leo',
    );
  });
});

describe('resources', () => {
  // The last row has no extension in either place and no known word, so its name stays bare and
  // the icon is the general one.
  it.each([
    ['Apuntes', 'u/s/1_notes.pdf', 'Apuntes.pdf', 'picture_as_pdf'],
    ['Apuntes.PDF', 'u/s/1_notes.pdf', 'Apuntes.PDF', 'picture_as_pdf'],
    ['Informe', 'u/s/report.docx?download=1', 'Informe.docx', 'description'],
    ['Tabla csv final', 'u/s/1_x', 'Tabla csv final.csv', 'table_chart'],
    ['Guía', 'u/s/1_Gu_a', 'Guía', 'draft'],
  ])('downloads "%s" at %s as %s', (title, url, name, icon) => {
    const resource = { title, url, type: 'file' };
    expect([downloadNameOf(resource), getResourceFileMeta(resource).icon]).toEqual([name, icon]);
  });

  it('finds the path in a public address', () => {
    const address = 'https://db.example/storage/v1/object/public/academic_resources/u/s/a.pdf';
    // The second value is already a path and must pass through untouched.
    expect([address, 'u/s/a.pdf'].map(extractStoragePath)).toEqual(['u/s/a.pdf', 'u/s/a.pdf']);
  });

  // The leading blank and mixed case before `alert` must not hide the scheme, while `:8080` must
  // not be taken for one.
  it.each([
    [' example.org/x ', 'https://example.org/x'],
    ['example.org:8080/x', 'https://example.org:8080/x'],
    ['HTTP://example.org', 'HTTP://example.org'],
    [' JavaScript:alert(1)', undefined],
    ['data:text/html,x', undefined],
    ['  ', undefined],
  ])('opens "%s" as %s', (typed, address) => expect(webAddressOf(typed)).toBe(address));
});
