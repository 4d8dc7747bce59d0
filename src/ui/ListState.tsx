import type { UseQueryResult } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { isNetworkError, useOfflineStore } from '@/core/offline';
import { useTranslation } from '@/core/texts';
import { EmptyState } from './EmptyState';
import { QueryError } from './QueryError';
import { Spinner } from './Spinner';

interface QueryFallbackProps {
  query: Pick<UseQueryResult, 'isPending' | 'fetchStatus'> & {
    error?: unknown;
    refetch: () => unknown;
  };
  /** Replaces the spinner during the first load. */
  loading?: ReactNode;
}

interface ListStateProps<Row> extends QueryFallbackProps {
  query: QueryFallbackProps['query'] & { data: Row[] | undefined };
  /** What an empty list says. */
  empty: ReactNode;
  children: (rows: Row[]) => ReactNode;
}

/**
 * A list, or the reason why there is none: loading, offline without saved data, failed, or empty. Rows that
 * are loaded stay visible even when a refetch fails.
 */
export function ListState<Row>({ query, loading, empty, children }: ListStateProps<Row>) {
  if (!query.data) return <QueryFallback query={query} loading={loading} />;
  return query.data.length > 0 ? children(query.data) : empty;
}

/** Why a read has nothing to show: it is under way, there is no connection, or it failed. */
export function QueryFallback({ query, loading }: QueryFallbackProps) {
  const { t } = useTranslation();
  const isOnline = useOfflineStore((state) => state.online);
  const retry = () => void query.refetch();

  if (query.fetchStatus === 'paused' || !isOnline || isNetworkError(query.error)) {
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
