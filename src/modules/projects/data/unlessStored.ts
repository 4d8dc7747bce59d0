import { RequestError } from '@/core/data';

const UNIQUE_VIOLATION = '23505';

/** For an insert that may be a retry: rows that the earlier attempt stored are no failure. */
export async function unlessStored(insert: Promise<unknown>) {
  try {
    await insert;
  } catch (error) {
    if (!(error instanceof RequestError && error.code === UNIQUE_VIOLATION)) throw error;
  }
}
