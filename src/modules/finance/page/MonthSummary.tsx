/*
 * Renders the finance card for the current month: incomes and expenses, one bar per category, then
 * a closing bar with a line of text. The figures come from `monthFigures`, memoised on its inputs,
 * and the rest of the code only formats and draws them. A budget above zero switches both the
 * closing bar and the text: with one they show how much of it is spent, without one they set
 * income against expense and report the savings. The `money` formatter is handed down to the
 * footers, so the whole card uses one currency and language.
 */
import { useMemo } from 'react';
import { toDayKey } from '@/core/dates';
import { formatCurrency, formatMonth } from '@/core/formats';
import { useTranslation } from '@/core/texts';
import { translateCategoryName } from '@/core/texts/categoryNames';
import type { FinanceAccount } from '../data/accounts';
import type { FinanceCategory } from '../data/categories';
import type { FinanceTransaction } from '../data/transactions';
import { type MonthFigures, monthFigures } from '../rules/month';
import { FittedAmount } from './FittedAmount';

interface MonthSummaryProps {
  account: FinanceAccount | undefined;
  transactions: FinanceTransaction[];
  categories: FinanceCategory[];
}

export function MonthSummary({ account, transactions, categories }: MonthSummaryProps) {
  const { t, language } = useTranslation();
  const now = new Date();
  // The memo below depends on this key and not on `now`, which is a new object in each render and
  // would make it recompute every time.
  const today = toDayKey(now);
  // Translated outside the memo so that the finished text can be one of its dependencies.
  const other = t('finance.other');
  const figures = useMemo(
    () =>
      monthFigures(transactions, {
        account,
        categories,
        today,
        // Spending without a known category is gathered under the text for "other". The names come
        // out already translated, which is why `language` is a dependency too.
        nameOf: (category) => (category ? translateCategoryName(category.name, language) : other),
      }),
    [transactions, account, categories, today, language, other],
  );
  const money = (amount: number) => formatCurrency(amount, account?.currency, language);
  // The scale of the category bars. It relies on the breakdown being sorted from the largest
  // amount down: with 200 first, an amount of 50 gets a bar of 25%. The 1 stands in for a first
  // amount of zero, which would otherwise be a division by zero.
  const largest = figures.breakdown[0]?.amount || 1;

  return (
    <section className="control-card @container space-y-4 p-5">
      <div className="flex flex-wrap items-center justify-between gap-x-3">
        <h2 className="text-lg font-semibold">{t('finance.monthlySummary')}</h2>
        <span className="rounded-full bg-primary/10 px-3 py-1 text-xs font-semibold whitespace-nowrap text-primary">
          {formatMonth(now, language)}
        </span>
      </div>
      <dl className="flex flex-wrap gap-3">
        <Sum name={t('financeFilters.incomes')} color="text-success">
          {`+${money(figures.incomes)}`}
        </Sum>
        <Sum name={t('financeFilters.expenses')} color="text-error">
          {`-${money(figures.expenses)}`}
        </Sum>
      </dl>
      {figures.breakdown.length > 0 && (
        <div>
          <h3 className="mb-2 text-sm font-medium text-on-surface-variant">
            {t('finance.breakdownByCategory')}
          </h3>
          <ul className="grid grid-cols-[minmax(0,7rem)_1fr_auto] gap-x-3 gap-y-2 text-sm">
            {figures.breakdown.map(({ name, amount }) => (
              <li
                key={name}
                className="col-span-3 grid grid-cols-subgrid items-center @max-[16rem]:block"
              >
                <span className="truncate @max-[16rem]:block @max-[16rem]:wrap-anywhere @max-[16rem]:whitespace-normal">
                  {name}
                </span>
                <Bar
                  parts={[{ percent: Math.round((amount * 100) / largest), color: 'bg-primary' }]}
                />
                <span className="text-right text-[min(1em,9cqw)] font-medium whitespace-nowrap tabular-nums">
                  {money(amount)}
                </span>
              </li>
            ))}
          </ul>
        </div>
      )}
      <Bar
        parts={
          figures.budget > 0
            ? [{ percent: figures.budgetPercent, color: budgetColor(figures.budgetPercent) }]
            : [
                { percent: figures.incomePercent, color: 'bg-success' },
                { percent: figures.expensePercent, color: 'bg-error' },
              ]
        }
      />
      <p className="flex flex-wrap justify-between gap-x-4 gap-y-1 text-sm wrap-anywhere text-on-surface-variant">
        {figures.budget > 0 ? (
          <Budget figures={figures} money={money} />
        ) : (
          <Savings figures={figures} money={money} />
        )}
      </p>
    </section>
  );
}

/**
 * Both limits belong to the lower step: 60 is still green and 80 still the warning colour, while
 * 80.5 is already red.
 */
const budgetColor = (percent: number) =>
  percent <= 60 ? 'bg-success' : percent <= 80 ? 'bg-warning' : 'bg-error';

/**
 * Shared by the two footers, of which one is shown at a time. `money` is passed in because the
 * footers don't know the account.
 */
interface FooterProps {
  figures: MonthFigures;
  money: (amount: number) => string;
}

function Budget({ figures, money }: FooterProps) {
  const { t } = useTranslation();
  // Negative once the budget is overspent. The amount shown then stops at zero and only the colour
  // tells: a budget of 500 with expenses of 620 gives -120, written as 0 in the error colour.
  // Exactly zero left is not an error yet.
  const left = figures.budget - figures.expenses;
  return (
    <>
      <span>
        {t('finance.budgetSpent')}: {figures.budgetPercent.toFixed(0)}%
      </span>
      <span className={`font-medium ${left >= 0 ? 'text-primary' : 'text-error'}`}>
        {t('finance.budgetRemaining')}: {money(Math.max(left, 0))}
      </span>
    </>
  );
}

/**
 * The sign is written by hand and the amount passed without it, so savings of -35 become a "-"
 * followed by the formatted 35, and zero gets a "+". `highestCategory` is translated here, unlike
 * the breakdown names; without one, only the savings are shown.
 */
function Savings({ figures, money }: FooterProps) {
  const { t, language } = useTranslation();
  const { savings, highestCategory, highestPercent } = figures;
  return (
    <>
      {highestCategory && (
        <span>
          {t('finance.highestExpense')}: {translateCategoryName(highestCategory, language)} (
          {highestPercent}%)
        </span>
      )}
      <span className={`font-medium ${savings >= 0 ? 'text-primary' : 'text-error'}`}>
        {t('finance.savings')}: {savings >= 0 ? '+' : '-'}
        {money(Math.abs(savings))}
      </span>
    </>
  );
}

/**
 * `children` must be a single string, because `FittedAmount` divides by its length. That is why
 * the callers join sign and amount in a template instead of writing them side by side in JSX. The
 * container it measures is the whole card, not this half of it.
 */
function Sum({ name, color, children }: { name: string; color: string; children: string }) {
  return (
    <div className="flex-1">
      <dt className="text-sm text-on-surface-variant">{name}</dt>
      <dd className={`text-lg font-bold tabular-nums ${color}`}>
        <FittedAmount>{children}</FittedAmount>
      </dd>
    </div>
  );
}

/**
 * Draws the parts side by side, each as a percentage of the full width. Parts that add up to more
 * than 100 shrink to fit, as flex items do. The colour is the key, so parts of one bar need
 * different colours; a part that changes colour is a new element and appears at its width without
 * the transition.
 */
function Bar({ parts }: { parts: { percent: number; color: string }[] }) {
  return (
    <div className="flex h-2 overflow-hidden rounded-full bg-surface-container-high">
      {parts.map(({ percent, color }) => (
        <div
          key={color}
          className={`transition-[width] duration-500 ${color}`}
          style={{ width: `${percent}%` }}
        />
      ))}
    </div>
  );
}
