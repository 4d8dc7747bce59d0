import { useQuery } from '@tanstack/react-query';
import { getExchangeRate } from './currencies';

/** Units of one currency for one of another; nothing while the rate of this very pair is on its way. */
export function useExchangeRate(from?: string, to?: string): number | undefined {
  const { data, isFetching } = useQuery({
    queryKey: ['exchange_rate', from, to],
    queryFn: () => getExchangeRate(from, to),
    networkMode: 'always',
    staleTime: 0,
    gcTime: 0,
  });
  return isFetching ? undefined : data;
}
