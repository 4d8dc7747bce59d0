/*
 * Shows the academic module: a carousel of semesters, tabs for the shown semester, a career card,
 * and the sheets that edit all this. The page waits for the studies, then hands them to the hub,
 * which holds the tab, the chosen semester and the open sheet. From the chosen semester it derives
 * the subjects, and from these the average, which it passes down. The add button, deep links, tabs
 * and sheets all change the same three pieces of state, so they stay in step.
 */
import { Suspense, useMemo, useState } from 'react';
import { useNavigate } from 'react-router';
import { showToast } from '@/core/notices/toast';
import { usePreferencesStore } from '@/core/preferences';
import { useTranslation } from '@/core/texts';
import { BottomNav } from '@/ui/chrome/BottomNav';
import { useAddButton } from '@/ui/chrome/pageRequests';
import { TopAppBar } from '@/ui/chrome/TopAppBar';
import { HeaderActionButton } from '@/ui/HeaderActionButton';
import { QueryFallback } from '@/ui/ListState';
import { lazyPart } from '@/ui/lazyPart';
import { PillButton } from '@/ui/PillButton';
import { useSheet } from '@/ui/useSheet';
import { useGradingScale } from './data/preferences';
import { type Studies, useStudies } from './data/studies';
import { AcademicPageSkeleton } from './page/AcademicPageSkeleton';
import { AcademicTabs } from './page/AcademicTabs';
import { CareerCard } from './page/CareerCard';
import type { AcademicTab, OpenSheet } from './page/places';
import { SemesterCarousel } from './page/SemesterCarousel';
import { useDeepLinks } from './page/useDeepLinks';
import { useLazyParts } from './page/useLazyParts';
import { semesterGpa } from './rules/grades';

/**
 * The component is a named export, while a lazy part is given a module with a `default`, hence the
 * wrapping. Its code is imported dynamically, apart from the page's own.
 */
const AcademicOnboarding = lazyPart(async () => ({
  default: (await import('./page/AcademicOnboarding')).AcademicOnboarding,
}));

/**
 * Chooses between hub, skeleton and error. The hub is mounted only once there are studies, so none
 * of its hooks has to deal with missing ones.
 */
export default function AcademicPage() {
  const { t } = useTranslation();
  const { studies, queries } = useStudies();

  // Comes before the search for a failure: while there are studies, a failed refetch doesn't
  // replace the page with an error.
  if (studies) return <Hub studies={studies} />;
  // A query without data that isn't loading has nothing more to wait for. As long as each one has
  // data or is loading, the skeleton stays.
  const failed = queries.find((query) => !query.data && !query.isLoading);
  if (!failed) return <AcademicPageSkeleton />;
  // One fallback stands for all queries, so its retry refetches every one, not just the first that
  // failed. It resolves to the query as it was at this render.
  const retry = () => Promise.all(queries.map((query) => query.refetch())).then(() => failed);
  return (
    <>
      <TopAppBar title={t('dashboard.moduleAcademic')} />
      <main className="page-column py-4">
        <QueryFallback query={{ ...failed, refetch: retry }} />
      </main>
      <BottomNav />
    </>
  );
}

/**
 * Holds the state of the loaded page. Which semester is shown isn't stored but worked out at each
 * render from the choice and the present list, so a deleted semester gives way to another without
 * any clean-up.
 */
function Hub({ studies }: { studies: Studies }) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const scale = useGradingScale();
  // False while the preferences load, so that somebody who has finished the onboarding doesn't see
  // it flash up.
  const isFirstRun = usePreferencesStore(
    ({ preferences, loading }) => !loading && !preferences.academic_onboarding,
  );
  const [tab, setTab] = useState<AcademicTab>('subjects');
  // `isArchived` is how the semester was when it was chosen, not how it is now. That tells an
  // archived one opened on purpose from one archived afterwards.
  const [chosen, setChosen] = useState<{ id: string; isArchived: boolean }>();
  const [sheet, open, close] = useSheet<OpenSheet>();
  // An open sheet goes before the tab. The subjects tab with no sheet asks for nothing, so it
  // passes undefined.
  const parts = useLazyParts(sheet ?? (tab === 'subjects' ? undefined : tab));

  const { semesters, grades } = studies;
  // An id that isn't in the list yet, such as that of a semester just created, counts as not
  // archived. Until the list has it, the first active semester is shown; then the choice takes
  // effect by itself.
  const choose = (id: string) =>
    setChosen({ id, isArchived: semesters.some((one) => one.id === id && one.is_archived) });
  // One that another device has archived since is left: it would take new subjects with it when it is deleted.
  const semester =
    semesters.find((one) => one.id === chosen?.id && (chosen.isArchived || !one.is_archived)) ??
    semesters.find((one) => !one.is_archived) ??
    semesters.find((one) => one.id === chosen?.id);
  const semesterId = semester?.id;
  // Memoized so that the array stays the same between renders, or the average below would be
  // worked out anew each time.
  const subjects = useMemo(
    () => studies.subjects.filter((subject) => subject.semester_id === semesterId),
    [studies.subjects, semesterId],
  );
  const gpa = useMemo(() => semesterGpa(subjects, grades, scale.max), [subjects, grades, scale]);

  // Serves both the page's add button and the tabs, and does what suits the open tab. A grade is
  // added from its subject, so the grades tab gives a hint instead of opening a sheet.
  const add = () => {
    if (tab === 'grades') {
      showToast({ message: t('academic.touchSubjectToAddGrades'), icon: 'info' });
    } else if (tab === 'projects') open({ name: 'projectEditor' });
    else if (tab === 'resources') open({ name: 'resourceEditor' });
    else if (semester) open({ name: 'subjectEditor' });
    else {
      // A subject outside every semester would show nowhere.
      showToast({ message: t('academicPage.semesterFirst'), icon: 'info' });
      open({ name: 'addSemester' });
    }
  };
  useAddButton(add);
  // A link that names no semester leaves the present choice alone, while its tab and sheet are
  // applied in any case.
  useDeepLinks(studies, (link) => {
    if (link.semesterId) choose(link.semesterId);
    setTab(link.tab);
    open(link.sheet);
  });

  // Onboarding and sheets exclude each other, so a first run shows no sheet even if a link has
  // asked for one. The sheets also wait until `parts` is there; a sheet requested earlier stays in
  // the state and appears then.
  return (
    <>
      <TopAppBar title={t('dashboard.moduleAcademic')} />
      <main className="page-column grid grid-cols-1 items-start gap-6 py-4 lg:grid-cols-[minmax(0,1fr)_19rem]">
        <div className="stagger flex min-w-0 flex-col gap-4">
          <div className="flex flex-wrap items-center justify-end gap-1">
            <h1 className="flex-1 text-2xl font-bold">{t('dashboard.moduleAcademic')}</h1>
            <PillButton
              tone="plain"
              icon="calendar_month"
              onClick={() => void navigate('/calendar')}
            >
              <span className="max-sm:sr-only">{t('academic.viewCalendar')}</span>
            </PillButton>
            <HeaderActionButton
              icon="settings"
              label={t('academic.settings')}
              onPress={() => void navigate('/settings/academic')}
            />
          </div>
          <SemesterCarousel studies={studies} activeId={semesterId} onChoose={choose} open={open} />
          <AcademicTabs
            tab={tab}
            onTab={setTab}
            studies={studies}
            subjects={subjects}
            parts={parts}
            onAdd={add}
            open={open}
          />
        </div>
        <CareerCard studies={studies} gpa={gpa} subjectCount={subjects.length} />
      </main>
      <BottomNav />
      <Suspense>{isFirstRun && <AcademicOnboarding onComplete={choose} />}</Suspense>
      {parts && !isFirstRun && (
        <parts.AcademicSheets
          sheet={sheet}
          open={open}
          close={close}
          studies={studies}
          subjects={subjects}
          semesterId={semesterId}
          onChooseSemester={choose}
          onTab={setTab}
        />
      )}
    </>
  );
}
