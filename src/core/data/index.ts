export { patchQuery, useUserMutation } from './mutations';
export { defineQuery, forget, refresh, useUserQuery } from './queries';
export { bindCacheTo, CACHE_AGE_MS, emptyCache, queryClient, shouldRetry } from './queryClient';
export {
  allRows,
  isDuplicateRow,
  isMissingRow,
  must,
  RequestError,
  type TableName,
} from './request';
