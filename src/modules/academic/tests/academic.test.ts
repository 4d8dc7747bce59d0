/*
 * Drives the academic data hooks through mounted components and writes, then checks what ends up
 * in the database, the query cache, the preferences store and the reminders a device would hold.
 * Direct SQL plays the part of another device or of time passing, since it changes rows without
 * telling the client. Switching the connection off and on exercises the queued and the refused
 * paths. Reminder results are polled because they follow a write asynchronously, while stored rows
 * are read once the write has settled. Most scenarios build on a semester whose dates hold exactly
 * two Mondays.
 */
import { afterEach, beforeEach, describe, expect, it, test, vi } from 'vitest';
import { connect, database, mount, refuse, userPerTest, write } from '@/core/testing/services';

/**
 * These modules load with await import so that they run after the static imports, the testing
 * services among them, have been evaluated. Static imports here would lose that order.
 */
const { queryClient, refresh } = await import('@/core/data');
const { NotificationService } = await import('@/core/notices/deviceNotifications');
const { useOfflineStore } = await import('@/core/offline');
const { usePreferencesStore } = await import('@/core/preferences');
const { useRestoreBackup } = await import('../data/backup');
const { useAddGrade, useAddGrades, useConvertGrades, useDeleteGrade, useUpdateGrade } =
  await import('../data/grades');
const { useAddProject, useAddSubtask, useToggleSubtask } = await import('../data/projects');
const { useClassReminders } = await import('../data/reminders');
const { useAddResource, useDeleteSubjectResources } = await import('../data/resources');
const semesters = await import('../data/semesters');
const { useStudies } = await import('../data/studies');
const { useAddSubject, useDeleteSubject, useUpdateSubject } = await import('../data/subjects');
const { buildAcademicCsv, buildAcademicJson } = await import('../rules/exports');
const { passedCredits, readScale } = await import('../rules/grades');
const { reminderIdOf } = await import('../rules/schedule');

const { user, stored } = userPerTest();
afterEach(() => vi.restoreAllMocks());

const newId = () => crypto.randomUUID();
/**
 * Runs as the platform and past the hooks, so the client's cached lists do not learn of the change
 * by themselves.
 */
const sql = <Row>(text: string, values: unknown[] = []) =>
  database.asPlatform((run) => run<Row>(text, values));
const storedFiles = () =>
  sql('select name from storage.objects where name like $1', [`${user.id}/%`]);
/**
 * The end is fixed at 20:00, so a start time passed here has to be earlier than that.
 */
const monday = (startTime: string) => ({ day: 1, startTime, endTime: '20:00', location: 'B2' });

/** Reads the five lists again. */
async function readStudies() {
  // Marks every query stale without fetching; the mount below is what starts the reading.
  await queryClient.invalidateQueries({ refetchType: 'none' });
  const { result, unmount } = mount(useStudies);
  // While the lists are missing the expression yields undefined rather than 0, so the wait ends
  // only when they are present and no query is still running.
  await vi.waitFor(() => expect(result.current.studies && queryClient.isFetching()).toBe(0), {
    timeout: 10_000,
  });
  // A second mount reads the settled lists from the cache while the first one still keeps the
  // queries in use.
  const { studies } = mount(useStudies).result.current;
  unmount();
  if (!studies) throw new Error('The lists did not load');
  return studies;
}

/** A semester with two Mondays, and a subject in it. */
async function enrol(subject: object = {}) {
  // Loads the lists first, so the writes below start from lists that are already cached.
  await readStudies();
  const [semesterId, subjectId] = [newId(), newId()];
  // Both dates are Mondays and both count as days of the semester, so a weekly Monday class gives
  // two sessions, on the 4th and the 11th. The distant year keeps their reminders in the future.
  const dates = { start_date: '2097-03-04', end_date: '2097-03-11' };
  await write(semesters.useAddSemester)({ id: semesterId, name: 'Primero', ...dates });
  // The given fields are spread last and can replace the defaults, the name included.
  await write(useAddSubject)({
    id: subjectId,
    semester_id: semesterId,
    name: 'Álgebra',
    ...subject,
  });
  return { semesterId, subjectId };
}

const upload = (subject_id: string, more: object = {}) =>
  write(useAddResource)({
    id: newId(),
    title: 'Guía',
    subject_id,
    source: new File(['x'], 'Guía final'),
    ...more,
  });

const readPreferences = () => usePreferencesStore.getState().fetchPreferences(user.id);

/** Its time is over, so the next reading of the list deletes it. */
async function archiveLongAgo(id: string) {
  await readPreferences();
  await database.asPlatform(async (run) => {
    // In the replica role ordinary triggers do not fire, so none can replace the back-dated
    // updated_at. The setting is local to the transaction, so both statements have to stay in the
    // same callback.
    await run('set local session_replication_role = replica');
    await run(
      `update academic_semesters set is_archived = true, archived_at = now() - interval '31 days',
         updated_at = now() - interval '31 days' where id = $1`,
      [id],
    );
  });
}

describe('class reminders', () => {
  // Months count from zero, so 2 is March. The id is computed from the start time alone, which is
  // why moving a class changes its id and classes that start together share one.
  const idAt = (day: number, hour: number) =>
    reminderIdOf({ start_time: new Date(2097, 2, day, hour).toISOString() });
  const reminded = { schedule: [monday('08:00')], notification_minutes: 15 };
  /** What the device holds, which outlasts a test as it outlasts a user. */
  const pending = new Map<number, string>();
  // Sorted as text, which puts "11 …" before "4 …".
  const bodies = () => [...pending.values()].sort();
  // Both sides use the same default sort, which compares numbers as text. The match is exact, so a
  // leftover reminder fails it, and a call without ids demands that none is left.
  const expectPending = (...ids: number[]) =>
    expect.poll(() => [...pending.keys()].sort()).toEqual(ids.sort());
  // Leaves the client unaware: it learns of the new schedule through a refresh or through a
  // conflict when a queued write is sent.
  const changeElsewhere = async (subjectId: string, startTime: string) => {
    const schedule = JSON.stringify([monday(startTime)]);
    await sql('update academic_subjects set schedule = $2 where id = $1', [subjectId, schedule]);
  };

  // Kept in a variable because one test ends this mount and puts another in its place; the cleanup
  // then ends whichever is current.
  let end = () => {};
  beforeEach(() => {
    // Records day and time along with the text, so a wrong moment is noticed as well as a wrong
    // message. Scheduling under an id already held replaces its entry.
    vi.spyOn(NotificationService, 'scheduleAt').mockImplementation(async (at, _title, body, id) => {
      pending.set(id, `${at.getDate()} ${at.toTimeString().slice(0, 5)} ${body}`);
      return id;
    });
    vi.spyOn(NotificationService, 'cancelIds').mockImplementation(async (ids) => {
      for (const id of ids) pending.delete(id);
    });
    // Mounted after both spies are in place, so that its first effects already meet them.
    end = mount(useClassReminders).unmount;
  });
  afterEach(() => end());

  it.each([true, false])(
    'follow the schedule, the archive and the delete (online: %s)',
    async (isOnline) => {
      const { semesterId, subjectId } = await enrol(reminded);
      // A class at 08:00 with 15 minutes' notice is announced at 07:45.
      await expect
        .poll(bodies)
        .toEqual([11, 4].map((day) => `${day} 07:45 Álgebra (B2) empieza en 15 min`));
      // Enrolment is done online in both cases; from here on the same steps must give the same
      // reminders without a connection.
      await connect(isOnline);

      await write(useUpdateSubject)({ id: subjectId, schedule: [monday('10:00')] });
      await expectPending(idAt(4, 10), idAt(11, 10));
      // The start stays at 10:00 and so do the ids, but the announcement moves to 09:00 and the
      // text changes its unit to an hour.
      await write(useUpdateSubject)({ id: subjectId, notification_minutes: 60 });
      await expect.poll(bodies).toContain('4 09:00 Álgebra (B2) empieza en 1 hora');
      // Ending on the 10th cuts off the second Monday, so its reminder has to go while the one for
      // the 4th stays.
      await write(semesters.useUpdateSemester)({ id: semesterId, end_date: '2097-03-10' });
      await expectPending(idAt(4, 10));
      await write(semesters.useArchiveSemester)(semesterId);
      await expectPending();
      // Restoring brings back one reminder, not two, because the shortened end date still holds.
      await write(semesters.useRestoreSemester)(semesterId);
      await expectPending(idAt(4, 10));
      await write(useDeleteSubject)(subjectId);
      await expectPending();
    },
  );

  it('are shared by classes that start together, as long as there is one', async () => {
    const { semesterId, subjectId } = await enrol({
      ...reminded,
      schedule: [monday('08:00'), monday('12:00')],
    });
    // Starts at 08:00 like the first class of the other subject, so both compete for one id on
    // each Monday.
    const other = { ...reminded, id: newId(), semester_id: semesterId, name: 'Física' };
    await write(useAddSubject)(other);
    await expect.poll(() => pending.get(idAt(4, 8))).toContain('Física');
    // Cancelling the shared id would be wrong here: the other class still starts then, so the
    // entry has to return to its text.
    await write(useDeleteSubject)(other.id);
    await expect.poll(() => pending.get(idAt(4, 8))).toContain('Álgebra');
    await write(useAddSubject)({ ...other, id: newId() });
    // Without notice minutes the first subject has no reminders. Its 12:00 entries disappear, but
    // those at 08:00 remain on behalf of the subject just added.
    await write(useUpdateSubject)({ id: subjectId, notification_minutes: null });
    await expectPending(idAt(4, 8), idAt(11, 8));
  });

  it('follow what another device stores', async () => {
    const { subjectId } = await enrol(reminded);
    await expectPending(idAt(4, 8), idAt(11, 8));
    await changeElsewhere(subjectId, '14:00');
    // Names the changed table so that its list is read again; the reminders then follow the new
    // list.
    refresh(['academic_subjects']);
    await expectPending(idAt(4, 14), idAt(11, 14));
  });

  it.each([
    ['server', [14]],
    ['merge', [8, 14]],
  ] as const)('are those of the schedule that the choice “%s” leaves', async (choice, hours) => {
    const { subjectId } = await enrol({ ...reminded, schedule: [monday('06:00')] });
    await connect(false);
    await write(useUpdateSubject)({ id: subjectId, schedule: [monday('08:00')] });
    // The reminders already follow the offline change before it has been sent.
    await expectPending(idAt(4, 8), idAt(11, 8));
    // The stored row now differs from the 06:00 version that the queued write started from, which
    // makes the reconnection below raise a conflict.
    await changeElsewhere(subjectId, '14:00');
    await connect(true);
    await expect.poll(() => useOfflineStore.getState().conflicts).toHaveLength(1);
    const { conflicts, resolveConflict } = useOfflineStore.getState();
    await resolveConflict(conflicts[0]?.id ?? '', choice);
    // Taking the server's side leaves the 14:00 class alone; merging keeps the 08:00 class as
    // well, so four reminders are expected.
    await expectPending(...hours.flatMap((hour) => [idAt(4, hour), idAt(11, hour)]));
  });

  it('that a phone has kept end when it starts without their classes', async () => {
    // Has to be set before the new mount below, since the one from the setup started without it.
    vi.stubGlobal('corvellePhone', { platform: 'android' });
    // Stands for what an earlier run saved: id 5 matches no current class, so the new mount has to
    // cancel it on the device.
    localStorage.setItem('class_reminders', '{"5":"Física"}');
    pending.set(5, 'Física');
    end();
    end = mount(useClassReminders).unmount;
    await expect.poll(() => pending.has(5)).toBe(false);
    await enrol({ ...reminded, schedule: [monday('16:00')] });
    const kept = () => Object.keys(JSON.parse(localStorage.getItem('class_reminders') ?? ''));
    // The saved record must hold exactly the two new ids, which also shows that id 5 was dropped
    // from it.
    await expect.poll(kept).toEqual([idAt(4, 16), idAt(11, 16)].sort().map(String));
    expect([...pending.keys()]).toEqual(expect.arrayContaining([idAt(4, 16), idAt(11, 16)]));
  });
});

describe('stored class sessions', () => {
  it('are those of the schedule that was saved last', async () => {
    // Keeps the expected failure out of the output and lets the test count it.
    const error = vi.spyOn(console, 'error').mockReturnValue();
    const { semesterId, subjectId } = await enrol({ schedule: [monday('08:00')] });
    await write(useUpdateSubject)({ id: subjectId, schedule: [monday('10:00')] });
    const times = [4, 11].map((day) => ({ start_time: new Date(2097, 2, day, 10).toISOString() }));
    const classTimes = () => stored('start_time', 'academic_class_sessions', 'start_time');
    expect(await classTimes()).toEqual(times);

    // Refuses the call that replaces the sessions until accept is called.
    const accept = refuse('POST', 'replace_class_sessions');
    // The write still resolves: the failure to replace the sessions is logged once instead of
    // thrown, and the previous 10:00 sessions stay whole.
    await write(useUpdateSubject)({ id: subjectId, schedule: [monday('12:00')] });
    accept();
    expect(error).toHaveBeenCalledOnce();
    expect(await classTimes()).toEqual(times);

    await write(semesters.useUpdateSemester)({ id: semesterId, end_date: null });
    await write(useUpdateSubject)({ id: subjectId, schedule: [] });
    expect(await classTimes()).toEqual([]);
  });
});

describe('the credits of an archived semester', () => {
  const approved = () => usePreferencesStore.getState().preferences.academic_approved_credits;
  // Yields the data alone; a failed call does not throw here but shows up as a result other than
  // true.
  const deleteExpired = async (p_id: string) =>
    (await user.client.rpc('delete_expired_semester', { p_id })).data;

  async function enrolWith(scale: string, cuts: [weight: number | null, average: number | null][]) {
    await readPreferences();
    const preferences = { academic_grading_scale: scale, academic_approved_credits: 10 };
    // Starts the total at 10, so credits that are added can be told from credits that replace it.
    await usePreferencesStore.getState().updatePreferences(preferences);
    // The subject is stored with 0 credits, yet the cases below count 3 for it once it is passed.
    const { semesterId, subjectId } = await enrol({ credits: 0 });
    await write(useAddGrades)(
      cuts.map(([weight, average]) => ({ subject_id: subjectId, weight, average })),
    );
    return semesterId;
  }

  // The last value is the credits expected on top of the initial 10. In the third case halves of
  // 5.9 and 6 make 5.95, which passes as 6.0. A missing average prevents a pass even where 60
  // percent is graded at 90, and also where the weights are zero. A missing weight does not: a
  // lone 80 passes.
  it.each<[string, [number | null, number | null][], number]>([
    // 2.955, shown as 3.0.
    [
      '0.0 - 5.0',
      [
        [30, 2],
        [70, 3.3643],
      ],
      3,
    ],
    // 2.949, shown as 2.9.
    [
      '0.0 - 5.0',
      [
        [30, 5],
        [70, 2.07],
      ],
      0,
    ],
    [
      '0.0 - 10.0',
      [
        [50, 5.9],
        [50, 6],
      ],
      3,
    ],
    [
      '0 - 100',
      [
        [60, 90],
        [40, null],
      ],
      0,
    ],
    ['0 - 100', [[null, 80]], 3],
    [
      '0 - 100',
      [
        [0, 80],
        [0, null],
      ],
      0,
    ],
  ])('stay in the career’s total after its time: on %s, %j', async (scale, cuts, credits) => {
    const semesterId = await enrolWith(scale, cuts);
    const { subjects, grades } = await readStudies();
    // The client's own count has to agree with what the deletion later adds to the total.
    expect(passedCredits(subjects, grades, readScale(scale).passMark)).toBe(credits);

    await archiveLongAgo(semesterId);
    // Reading the lists purges the semester too, so two deletions run at once. The credits must
    // still be added a single time: 13 for a passed subject, not 16.
    const onBoth = [readStudies(), deleteExpired(semesterId)] as const;
    expect((await Promise.all(onBoth))[0]).toMatchObject({ semesters: [], subjects: [] });
    // Asking again for a semester that is already gone still answers true.
    expect(await deleteExpired(semesterId)).toBe(true);
    await readPreferences();
    expect(approved()).toBe(10 + credits);
  });

  it('also stay when an earlier release deletes it then', async () => {
    const semesterId = await enrolWith('0.0 - 5.0', [[100, 4]]);
    await archiveLongAgo(semesterId);
    // A plain delete goes through none of the hooks, so the database itself has to add the 3
    // credits to the 10.
    await user.client.from('academic_semesters').delete().eq('id', semesterId).throwOnError();
    await readPreferences();
    expect(approved()).toBe(13);
  });

  it('go with it when its user deletes it, and a clock that is ahead deletes nothing', async () => {
    const semesterId = await enrolWith('0.0 - 5.0', [[100, 4]]);
    await write(semesters.useArchiveSemester)(semesterId);
    // Sets the client's clock 40 days ahead, while the archive date was stored just now. The
    // semester and its grade must survive the next reading.
    vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 40 * 86_400_000);
    expect(await readStudies()).toMatchObject({ semesters: [{ id: semesterId }], grades: [{}] });
    await write(semesters.useDeleteSemester)(semesterId);
    await readPreferences();
    // A deletion by choice adds nothing, although the subject was passed with a 4.
    expect(approved()).toBe(10);
  });
});

describe('stored files', () => {
  type Ids = Awaited<ReturnType<typeof enrol>>;

  // Each entry removes the first semester's file by another route; the purge needs a reading after
  // the back-dating to take place.
  it.each<[string, (ids: Ids) => Promise<unknown>]>([
    ['their folder', ({ subjectId }) => write(useDeleteSubjectResources)(subjectId)],
    ['their subject', ({ subjectId }) => write(useDeleteSubject)(subjectId)],
    ['their semester', ({ semesterId }) => write(semesters.useDeleteSemester)(semesterId)],
    ['the purge', ({ semesterId }) => archiveLongAgo(semesterId).then(readStudies)],
  ])('go with %s, and no others do', async (_name, remove) => {
    const [doomed, kept] = [await enrol(), await enrol()];
    const project_id = newId();
    await write(useAddProject)({ id: project_id, title: 'Ensayo', subject_id: doomed.subjectId });
    // Links the file to a project as well as to the subject, so that link must not keep it from
    // being removed.
    await upload(doomed.subjectId, { project_id });
    await upload(kept.subjectId);
    await remove(doomed);
    expect(await stored('subject_id', 'academic_resources')).toEqual([
      { subject_id: kept.subjectId },
    ]);
    // One object is left, the upload of the other subject. The accented letter and the space in
    // its file name have become underscores.
    expect(await storedFiles()).toEqual([{ name: expect.stringMatching(/\/\d+_Gu_a_final$/) }]);
  });

  it('do not stay behind a row that was refused', async () => {
    // No subject has this id, so the row is refused and the file must not remain in storage
    // without it.
    await expect(upload(newId())).rejects.toThrow();
    expect(await storedFiles()).toEqual([]);
  });
});

test('a subtask is stored while the answer for another one is still missing', async () => {
  const project_id = newId();
  await write(useAddProject)({ id: project_id, title: 'Ensayo' });
  const [slow, quick] = [newId(), newId()];
  // Taken before the spy replaces it, so that other requests still reach the real function.
  const { fetch } = globalThis;
  // A request whose body mentions the slow id never gets an answer.
  vi.spyOn(globalThis, 'fetch').mockImplementation((url, init) =>
    String(init?.body).includes(slow) ? new Promise(() => {}) : fetch(url, init),
  );
  void write(useAddSubtask)({ id: slow, project_id, title: 'Leer' });
  const subtask = { id: quick, project_id, title: 'Escribir' };
  // Not awaited, so the toggle below is issued before the subtask is known to be stored. It has to
  // take effect after this insert, yet must not wait for the slow one in the same project.
  void write(useAddSubtask)(subtask);
  await write(useToggleSubtask)({ ...subtask, is_completed: false, created_at: '' });
  expect(
    await sql('select title, is_completed from academic_project_subtasks where project_id = $1', [
      project_id,
    ]),
  ).toEqual([{ title: 'Escribir', is_completed: true }]);
});

describe('grades', () => {
  const items = [{ name: 'Quiz', weight: 30, score: 3.33 }];
  const grade = (average: number, more: object = {}) => ({
    id: newId(),
    weight: 20,
    average,
    ...more,
  });
  // The cast makes the averages plain numbers that can be compared directly.
  const averages = async () =>
    (await stored<{ n: number }>('average::float as n', 'academic_grades')).map(({ n }) => n);
  const scale = () => usePreferencesStore.getState().preferences.academic_grading_scale;
  const convert = async (from: string, to: string) => {
    // Loads the user's current preferences first, so that the conversion starts from the stored
    // scale.
    await usePreferencesStore.getState().fetchPreferences(user.id);
    await write(useConvertGrades)({ from, to });
  };

  it('are never stored without their items', async () => {
    const add = write(useAddGrade);
    await add(grade(4.5, { items }));
    // The invalid score makes the items fail, and the grade must not be stored on its own.
    await expect(add(grade(3, { items: [{ ...items[0], score: 'x' }] }))).rejects.toThrow();
    await connect(false);
    await expect(add(grade(2, { items }))).rejects.toThrow();
    await connect(true);
    // Read after reconnecting: the offline attempt was refused outright and not queued for later.
    expect(await averages()).toEqual([4.5]);
  });

  it('keep their order when they are added together offline', async () => {
    // Neither rising nor falling, so sorting by weight could not pass for the order of entry.
    const weights = [5, 40, 10, 25, 20];
    await connect(false);
    await write(useAddGrades)(weights.map((weight) => ({ weight })));
    await connect(true);
    expect((await readStudies()).grades.map(({ weight }) => weight)).toEqual(weights);
  });

  it('stay when another device has changed them since their user saw them', async () => {
    const [pending, graded] = [{ ...grade(0), average: null }, grade(3.3)];
    await write(useAddGrades)([pending, graded]);
    const [first, second] = (await readStudies()).grades;
    if (!first || !second) throw new Error('The grades did not load');
    await sql('update academic_grades set average = 4.5 where user_id = $1', [user.id]);
    // The copy passed in is out of date, so the row is kept and its current state is returned.
    expect(await write(useDeleteGrade)(first)).toMatchObject({ average: 4.5 });

    await connect(false);
    await write(useDeleteGrade)(second);
    // The queued deletion carries the old copy too, and is held against the stored row when it is
    // sent.
    await connect(true);
    expect(await averages()).toEqual([4.5, 4.5]);

    const [heavier] = (await readStudies()).grades;
    // A changed weight protects the row just as a changed average does; the title is tried next.
    await sql('update academic_grades set weight = 35 where user_id = $1', [user.id]);
    expect(heavier && (await write(useDeleteGrade)(heavier))).toMatchObject({ weight: 35 });

    await sql(`update academic_grades set title = '' where user_id = $1 and average = 4.5`, [
      user.id,
    ]);
    const [untitled] = (await readStudies()).grades;
    await sql(`update academic_grades set title = 'Final' where user_id = $1`, [user.id]);
    expect(untitled && (await write(useDeleteGrade)(untitled))).toMatchObject({ title: 'Final' });
    await sql(`update academic_grades set title = nullif($2, '') where id = $1`, [
      untitled?.id,
      '',
    ]);

    // With freshly read copies the same deletions go through, so the earlier ones were stopped by
    // the differences.
    for (const seen of (await readStudies()).grades) await write(useDeleteGrade)(seen);
    expect(await averages()).toEqual([]);
  });

  it('are converted with their items and the scale, once', async () => {
    for (const one of [grade(4.3, { items }), grade(3.65), grade(4.35), grade(6), grade(-1)]) {
      await write(useAddGrade)(one);
    }
    await convert('0.0 - 5.0', '0 - 100');
    // The stored scale is already the target, so the repeat changes nothing; otherwise 86 would be
    // multiplied again.
    await convert('0.0 - 5.0', '0 - 100');
    // Values are multiplied by 20, so 3.65 becomes 73. Those outside the scale end at its limits:
    // 6 gives 100 and -1 gives 0.
    expect(await averages()).toEqual([86, 73, 87, 100, 0]);
    expect((await readStudies()).grades[0]?.items).toMatchObject([{ weight: 30, score: 66.6 }]);
    await convert('0 - 100', '0.0 - 5.0');
    // The way back rounds to one decimal: 73 / 20 = 3.65 becomes 3.7 and 87 / 20 = 4.35 becomes
    // 4.4. The clamped values come back as 5 and 0, not as 6 and -1.
    expect([await averages(), scale()]).toEqual([[4.3, 3.7, 4.4, 5, 0], '0.0 - 5.0']);
  });

  it('are converted when they arrive after the scale has changed; no grade stays none', async () => {
    const entered_scale = '0.0 - 5.0';
    const ungraded = { ...grade(0), average: null };
    await write(useAddGrade)(ungraded);
    await connect(false);
    await write(useAddGrade)(grade(4.5, { entered_scale }));
    await connect(true);
    await convert('0.0 - 5.0', '0 - 100');

    const items = [{ name: 'Quiz', weight: 30, score: 4, entered_scale }];
    // Entered on the old scale after the change, so the average and the item's score both go from
    // 4 to 80.
    await write(useAddGrade)(grade(4, { entered_scale, items }));
    expect(await averages()).toEqual([null, 90, 80]);
    expect((await readStudies()).grades[2]?.items).toMatchObject([{ score: 80 }]);
    // An update is converted like an insert: 5 on the old scale is stored as 100.
    await write(useUpdateGrade)({ id: ungraded.id, average: 5, entered_scale });
    expect(await averages()).toEqual([100, 90, 80]);
  });

  it('keep their values offline, and when another device has changed the scale', async () => {
    await write(useAddGrade)(grade(4));
    await convert('0.0 - 5.0', '0.0 - 10.0');
    // The stored scale is neither the source nor the target, so this is an error and not a
    // harmless repeat.
    await expect(convert('0.0 - 5.0', '0 - 100')).rejects.toThrow();
    await connect(false);
    await expect(convert('0.0 - 10.0', '0 - 100')).rejects.toThrow();
    await connect(true);
    expect([await averages(), scale()]).toEqual([[8], '0.0 - 10.0']);
  });
});

describe('export and restore', () => {
  const restore = (backup: unknown) => write(useRestoreBackup)(JSON.stringify(backup));

  it('brings a purged semester back with its subjects and projects linked', async () => {
    // The comma and the quotes in the name force the CSV to wrap the field and double the quotes.
    const { semesterId, subjectId } = await enrol({ name: 'Álgebra, "I"', credits: 4 });
    await write(useAddProject)({
      id: newId(),
      title: 'Ensayo',
      subject_id: subjectId,
      due_date: '2097-03-05',
    });
    const studies = await readStudies();
    expect(buildAcademicCsv(studies).split('\n').slice(1)).toEqual([
      'Subject,"Álgebra, ""I""",,,,4,',
      'Project/Exam,Ensayo,"Álgebra, ""I""",2097-03-05,project,0%,',
    ]);
    const backup = JSON.parse(buildAcademicJson(studies));
    const longAgo = '2020-01-01T00:00:00Z';
    // Back-dates the archive far beyond its time, so a restore that kept these dates would lose
    // the semester at the next reading.
    Object.assign(backup.semesters[0], {
      is_archived: true,
      archived_at: longAgo,
      updated_at: longAgo,
    });
    await write(semesters.useDeleteSemester)(semesterId);

    await restore(backup);
    const restored = await readStudies();
    expect(restored.semesters).toMatchObject([{ name: 'Primero', is_archived: true }]);
    // Links are compared with the restored ids, since the rows need not come back under their old
    // ones.
    expect(restored.subjects).toMatchObject([{ semester_id: restored.semesters[0]?.id }]);
    expect(restored.projects).toMatchObject([{ subject_id: restored.subjects[0]?.id }]);
  });

  it('keeps links to own rows only, and takes everything back after a refusal', async () => {
    const { semesterId } = await enrol();
    // The first points to the user's own semester, the second to an id that no semester has.
    const subjects = [semesterId, newId()].map((semester_id) => ({ name: 'Copia', semester_id }));
    // The empty project is refused, and the semester and subjects of the same backup must go with
    // it.
    await expect(
      restore({ semesters: [{ name: 'Copia' }], subjects, projects: [{}] }),
    ).rejects.toThrow();
    expect(await stored('name', 'academic_semesters')).toEqual([{ name: 'Primero' }]);

    // A projects value that is not a list does not stop the restore. The unknown semester link is
    // stored as null, next to two subjects in the real semester.
    await restore({ subjects, projects: {} });
    expect(await stored('semester_id', 'academic_subjects', 'semester_id')).toEqual(
      [semesterId, semesterId, null].map((semester_id) => ({ semester_id })),
    );
  });
});
