import { isDuplicateRow } from '@/core/data';

/** For an insert that may be a retry: rows that the earlier attempt stored are no failure. */
export async function unlessStored(insert: Promise<unknown>) {
  try {
    await insert;
  } catch (error) {
    if (!isDuplicateRow(error)) throw error;
  }
}
