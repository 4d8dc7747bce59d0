/*
 * Serves the exercise library from the API and keeps a copy of the catalogue on the device. The
 * catalogue query starts from that copy and rewrites it after each complete fetch. Page searches
 * fall back on the same copy, so they work offline once a fetch has succeeded. A search that the
 * API answers also revives a catalogue query that had failed.
 */
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { queryClient } from '@/core/data';
import { api } from '@/core/data/rest';
import { readLocalJson, writeLocal } from '@/core/device/localValues';
import { useOfflineStore } from '@/core/offline';
import { within } from '@/core/within';
import {
  type Exercise,
  type ExerciseFilters,
  type ExercisePage,
  type ExerciseSearch,
  PAGE_SIZE,
  searchLocally,
} from '../rules/exercise';

const CATALOG = ['exercise_catalog'];
const EXERCISES_KEY = 'exercise_cache_v3';
const FILTERS_KEY = 'exercise_filters_cache_v3';
const FRESH_MS = 24 * 60 * 60 * 1000;
/**
 * At 100 exercises a page, the copy is meant to hold at most 2000.
 */
const MOST_PAGES = 20;
const PATIENCE_MS = 1500;

type Params = Record<string, string | number | undefined>;

interface Catalog {
  exercises: Exercise[];
  filters: ExerciseFilters;
}

const EMPTY: Catalog = { exercises: [], filters: { categories: [], bodyParts: [], equipment: [] } };

/**
 * Accepts both shapes of answer: a bare array becomes a single page, and a page count that is
 * missing or 0 becomes 1.
 */
async function getPage(path: string, params: Params): Promise<ExercisePage> {
  const { data } = await api.get<ExercisePage | Exercise[]>(path, { params });
  if (Array.isArray(data)) return { content: data, totalPages: 1, totalElements: data.length };
  return { ...data, totalPages: data.totalPages || 1 };
}

const listExercises = (params: Params) => getPage('/exercises', params);
const searchExercises = (q: string, params: Params) =>
  getPage('/exercises/search', { q, ...params });
const getExercise = async (id: string) =>
  (await api.get<Exercise>(`/exercises/${encodeURIComponent(id)}`)).data;
const getExerciseFilters = async () => (await api.get<ExerciseFilters>('/exercises/filters')).data;

const readCache = <Data>(key: string) =>
  readLocalJson(key) as { ts: number; data: Data } | undefined;
const writeCache = (key: string, data: unknown) =>
  writeLocal(key, JSON.stringify({ ts: Date.now(), data }));

/**
 * An empty list or a missing half counts as no copy, so the catalogue is fetched instead of shown
 * empty.
 */
function readCatalog(): Catalog | undefined {
  const exercises = readCache<Exercise[]>(EXERCISES_KEY)?.data;
  const filters = readCache<ExerciseFilters>(FILTERS_KEY)?.data;
  return Array.isArray(exercises) && exercises.length > 0 && filters
    ? { exercises, filters }
    : undefined;
}

async function fetchCatalog(): Promise<Catalog> {
  const [filters, first] = await Promise.all([
    getExerciseFilters(),
    listExercises({ page: 0, size: 100 }),
  ]);
  // The first page is already there: with 3 pages in total this asks for 1 and 2, with 50 for 1 to
  // 19. One failed page rejects the whole fetch, and the old copy stays.
  const rest = await Promise.all(
    Array.from({ length: Math.min(first.totalPages, MOST_PAGES) - 1 }, (_, index) =>
      listExercises({ page: index + 1, size: 100 }),
    ),
  );
  const exercises = [first, ...rest].flatMap((page) => page.content);
  writeCache(EXERCISES_KEY, exercises);
  writeCache(FILTERS_KEY, filters);
  return { exercises, filters };
}

const unpersisted = { meta: { persist: false }, retry: false };

/** The whole catalogue. A copy older than a day is refetched, and still serves until that succeeds. */
export function useExerciseCatalog(): Catalog {
  const { data } = useQuery({
    ...unpersisted,
    queryKey: CATALOG,
    queryFn: fetchCatalog,
    initialData: readCatalog,
    // Without the time of writing, the copy would count as fetched just now and stay unrefreshed
    // for another day.
    initialDataUpdatedAt: () => readCache(FILTERS_KEY)?.ts,
    staleTime: FRESH_MS,
  });
  return data ?? EMPTY;
}

/** Its filters would stay away though the server answers again. */
const refetchFailedCatalog = () =>
  queryClient.refetchQueries({
    queryKey: CATALOG,
    // Leaves a healthy catalogue alone, which would otherwise be fetched again after each search.
    predicate: ({ state }) => state.status === 'error',
  });

/** From the device's copy of the catalogue, if there is one. */
function searchDevice(search: ExerciseSearch) {
  const catalog = readCatalog();
  return catalog && searchLocally(catalog.exercises, search);
}

/** A page of the library; from the device when the API can't be asked or doesn't answer soon. */
export const useExercisePage = (search: ExerciseSearch) =>
  useQuery({
    ...unpersisted,
    queryKey: ['exercise_page', search],
    async queryFn() {
      const { text, page, ...filters } = search;
      const paging = { page, size: PAGE_SIZE };
      // Offline without a copy, the request is still tried.
      const onDevice = useOfflineStore.getState().online ? undefined : searchDevice(search);
      if (onDevice) return onDevice;
      const answer = text
        ? searchExercises(text, paging)
        : listExercises({ ...paging, ...filters });
      // The empty handler only silences this branch; whoever awaits `answer` still gets its
      // failure.
      answer.then(refetchFailedCatalog, () => {});
      // A slow answer gives way to the device's copy. If there is none, the same request is
      // awaited to its end and not sent twice.
      return (await within(PATIENCE_MS, answer)) ?? searchDevice(search) ?? answer;
    },
    placeholderData: keepPreviousData,
    gcTime: 60_000,
  });

export const useExerciseDetails = (id: string, enabled: boolean) =>
  useQuery({ ...unpersisted, queryKey: ['exercise', id], queryFn: () => getExercise(id), enabled });
