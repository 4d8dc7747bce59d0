/*
 * Turns transactions into CSV text whose dates, amounts and labels follow one locale, Spanish
 * unless the options say otherwise. The header line is made from `columns`, while a transaction's
 * cells are placed by position, so both lists have to keep the same order.
 */
import { toCsv } from '@/core/csv';
import { parseDay } from '@/core/dates';
import type { FinanceTransaction } from '../data/transactions';

const columns = ['date', 'type', 'amount', 'account', 'category', 'concept', 'note', 'id'] as const;

type Named = { id: string; name: string | null };

interface CsvOptions {
  headers?: Partial<Record<(typeof columns)[number], string>>;
  typeLabels?: Partial<Record<string, string>>;
  locale?: string;
}

const spanish = {
  headers: {
    date: 'Fecha',
    type: 'Tipo',
    amount: 'Monto',
    account: 'Cuenta',
    category: 'Categoría',
    concept: 'Concepto',
    note: 'Nota',
    id: 'ID',
  },
  typeLabels: { income: 'Ingreso', expense: 'Gasto' },
  locale: 'es-ES',
};

/** For a spreadsheet: one line a transaction, in the given order. */
export function buildTransactionsCsv(
  transactions: readonly FinanceTransaction[],
  accounts: readonly Named[],
  categories: readonly Named[],
  options: CsvOptions = {},
): string {
  const { headers, typeLabels, locale }: Required<CsvOptions> = { ...spanish, ...options };
  const date = new Intl.DateTimeFormat(locale);
  const money = new Intl.NumberFormat(locale, {
    minimumFractionDigits: 2,
    maximumFractionDigits: 2,
  });
  // Accounts and categories share this map, so their ids must not overlap: a later entry would
  // replace an earlier one. An id that is in neither list leaves its cell empty.
  const names = new Map([...accounts, ...categories].map(({ id, name }) => [id, name]));
  const nameOf = (id: string | null) => names.get(id ?? '');

  const lines = transactions.map((row) => {
    // A date that doesn't parse goes out as it is stored.
    const day = parseDay(row.date);
    return [
      day ? date.format(day) : row.date,
      typeLabels[row.type] ?? row.type,
      money.format(row.amount),
      nameOf(row.account_id),
      nameOf(row.category_id),
      row.title,
      row.description,
      row.id,
    ];
  });
  return toCsv([columns.map((column) => headers[column]), ...lines]);
}
