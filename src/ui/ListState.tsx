import { onlineManager, type UseQueryResult } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { useTranslation } from '@/core/texts';
import { EmptyState } from './EmptyState';
import { QueryError } from './QueryError';
import { Spinner } from './Spinner';

interface ListStateProps<Row> {
  query: Pick<UseQueryResult<Row[]>, 'data' | 'isPending' | 'fetchStatus' | 'refetch'>;
  /** In place of the spinner while the first answer is on its way. */
  loading?: ReactNode;
  /** What an empty list says. */
  empty: ReactNode;
  children: (rows: Row[]) => ReactNode;
}

/**
 * A list, or the reason why there is none: loading, offline without saved data, failed, or empty. Rows that
 * are there stay in sight whatever becomes of the next read.
 */
export function ListState<Row>({ query, loading, empty, children }: ListStateProps<Row>) {
  const { t } = useTranslation();
  const retry = () => void query.refetch();

  if (query.data) return query.data.length > 0 ? children(query.data) : empty;
  if (query.fetchStatus === 'paused' || !onlineManager.isOnline()) {
    return (
      <EmptyState
        icon="cloud_off"
        title={t('common.offlineNoDataTitle')}
        description={t('common.offlineNoDataDesc')}
        retryText={t('common.retry')}
        onRetry={retry}
      />
    );
  }
  if (query.isPending) {
    return (
      loading ?? (
        <div className="flex justify-center py-12">
          <Spinner size="lg" />
        </div>
      )
    );
  }
  return <QueryError onRetry={retry} />;
}
