import { useQuery } from '@tanstack/react-query';
import { config } from '@/core/config';
import { readLocalJson, writeLocal } from '@/core/device/localValues';

interface SupportedCurrency {
  code: string;
  name: string;
  symbol: string;
  flag: string;
  decimals: 0 | 2;
}

export const supportedCurrencies: readonly SupportedCurrency[] = [
  { code: 'USD', name: 'USD - Dólar Estadounidense', symbol: '$', flag: '🇺🇸', decimals: 2 },
  { code: 'COP', name: 'COP - Peso Colombiano', symbol: '$', flag: '🇨🇴', decimals: 0 },
  { code: 'EUR', name: 'EUR - Euro', symbol: '€', flag: '🇪🇺', decimals: 2 },
  { code: 'MXN', name: 'MXN - Peso Mexicano', symbol: '$', flag: '🇲🇽', decimals: 2 },
  { code: 'BRL', name: 'BRL - Real Brasileño', symbol: 'R$', flag: '🇧🇷', decimals: 2 },
  { code: 'ARS', name: 'ARS - Peso Argentino', symbol: '$', flag: '🇦🇷', decimals: 0 },
  { code: 'CLP', name: 'CLP - Peso Chileno', symbol: '$', flag: '🇨🇱', decimals: 0 },
  { code: 'PEN', name: 'PEN - Sol Peruano', symbol: 'S/', flag: '🇵🇪', decimals: 2 },
  { code: 'GBP', name: 'GBP - Libra Esterlina', symbol: '£', flag: '🇬🇧', decimals: 2 },
  { code: 'CAD', name: 'CAD - Dólar Canadiense', symbol: '$', flag: '🇨🇦', decimals: 2 },
  { code: 'JPY', name: 'JPY - Yen Japonés', symbol: '¥', flag: '🇯🇵', decimals: 0 },
  { code: 'CHF', name: 'CHF - Franco Suizo', symbol: 'CHF', flag: '🇨🇭', decimals: 2 },
  { code: 'AUD', name: 'AUD - Dólar Australiano', symbol: '$', flag: '🇦🇺', decimals: 2 },
];

/** For the day when no service answers; any other pair goes through the dollar. */
const fallbackRates: Partial<Record<string, number>> = {
  USD_USD: 1,
  USD_COP: 4000,
  COP_USD: 0.00025,
  USD_EUR: 0.92,
  EUR_USD: 1.09,
  USD_MXN: 17.5,
  MXN_USD: 0.057,
  USD_BRL: 5.5,
  USD_ARS: 1200,
  USD_CLP: 950,
  USD_PEN: 3.75,
  USD_GBP: 0.78,
  USD_CAD: 1.36,
  USD_JPY: 155,
  USD_CHF: 0.9,
  USD_AUD: 1.52,
};

const FRESH_MS = 12 * 60 * 60_000;
const PATIENCE_MS = 8_000;

type Rates = Partial<Record<string, number>>;

interface ExchangeRate {
  /** Undefined for a currency that neither the services nor the built-in table know. */
  rate: number | undefined;
  /** It comes from the built-in table. */
  isEstimate: boolean;
}

/** How many units of one currency one unit of another is worth. It never throws. */
export async function getExchangeRate(from = 'USD', to = 'USD'): Promise<ExchangeRate> {
  if (!from || !to || from === to) return { rate: 1, isEstimate: false };
  try {
    const rate = (await firstRate(from, to)) || (await secondRate(from, to));
    if (rate) return { rate, isEstimate: false };
  } catch (error) {
    console.warn('Could not fetch live exchange rates from APIs, using fallback:', error);
  }
  return { rate: fallbackRates[`${from}_${to}`] ?? throughDollar(from, to), isEstimate: true };
}

function throughDollar(from: string, to: string): number | undefined {
  const [source, target] = [from, to].map((code) => fallbackRates[`USD_${code}`]);
  return source && target && Number((target / source).toPrecision(6));
}

/** One answer serves every target of its source for half a day. */
async function firstRate(from: string, to: string): Promise<number | undefined> {
  const [source, target] = [from.toLowerCase(), to.toLowerCase()];
  const place = `corvelle_exchange_rates_${source}`;
  const kept = readLocalJson(place) as { timestamp: number; rates?: Rates } | undefined;
  const isFresh = kept && Date.now() - kept.timestamp < FRESH_MS;
  if (isFresh && kept.rates?.[target]) return kept.rates[target];

  const address = `${config.exchangeRates.first}/v1/currencies/${encodeURIComponent(source)}.json`;
  const rates = (await fetchJson<Record<string, Rates>>(address))?.[source];
  if (rates?.[target]) writeLocal(place, JSON.stringify({ timestamp: Date.now(), rates }));
  return rates?.[target];
}

async function secondRate(from: string, to: string): Promise<number | undefined> {
  const address = `${config.exchangeRates.second}/v6/latest/${encodeURIComponent(from)}`;
  return (await fetchJson<{ rates?: Rates }>(address))?.rates?.[to];
}

/** Nothing for an answer without success; a lost connection throws. */
async function fetchJson<Document>(address: string): Promise<Document | undefined> {
  const answer = await fetch(address, {
    credentials: 'omit',
    signal: AbortSignal.timeout(PATIENCE_MS),
  });
  return answer.ok ? answer.json() : undefined;
}

/** Units of one currency for one of another; no rate while the rate of this very pair is on its way. */
export function useExchangeRate(from?: string, to?: string): ExchangeRate {
  const { data, isFetching } = useQuery({
    queryKey: ['exchange_rate', from, to],
    queryFn: () => getExchangeRate(from, to),
    networkMode: 'always',
    staleTime: 0,
    gcTime: 0,
    meta: { persist: false },
  });
  return (!isFetching && data) || { rate: undefined, isEstimate: false };
}
