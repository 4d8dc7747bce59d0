/*
 * Turns the planned meals into a grouped shopping list that can be ticked off, copied as text or
 * handed to a messenger. The groups are derived from the meals again on every render, while the
 * ticks belong to the caller: a change goes out through `onTick` as a whole new array and comes
 * back as the `ticked` prop. The progress card works on the keys of the current groups, so it and
 * the checkboxes below it agree without any state of their own.
 */
import { toggled } from '@/core/lists';
import { showToast } from '@/core/notices';
import { showError } from '@/core/notices/toast';
import { percentOf } from '@/core/numbers';
import { copyText } from '@/core/platform/clipboard';
import { useTranslation } from '@/core/texts';
import { Checkbox } from '@/ui/Checkbox';
import { PillButton } from '@/ui/PillButton';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { ProgressBar } from '@/ui/Progress';
import { Sheet } from '@/ui/Sheet';
import { weekRange } from '../rules/meals';
import type { Recipe } from '../rules/recipeMapping';
import {
  buildShoppingCopyText,
  buildShoppingList,
  buildShoppingShareText,
  SHOPPING_LABELS,
} from '../rules/shopping';
import { translateUnits } from '../rules/units';

/**
 * The encoded list is appended straight to the address, so each one has to end in its open `text=`
 * parameter.
 */
const MESSENGERS = [
  { name: 'WhatsApp', icon: 'send', address: 'https://wa.me/?text=' },
  { name: 'Telegram', icon: 'near_me', address: 'https://t.me/share/url?url=&text=' },
];

interface Ticks {
  /** The items' keys. They may include some whose meal has left the plan. */
  ticked: string[];
  /**
   * Takes the complete new array, which replaces the old one; it is not told which key changed.
   */
  onTick: (ticked: string[]) => void;
}

interface ShoppingListSheetProps extends Ticks {
  /** Each recipe as often as it is planned. */
  meals: Recipe[];
  /**
   * Names the week in the copied text; the shared text goes without it.
   */
  monday: Date;
  onClose: () => void;
}

export function ShoppingListSheet({
  meals,
  monday,
  ticked,
  onTick,
  onClose,
}: ShoppingListSheetProps) {
  const { t } = useTranslation();
  // A recipe planned twice stands in `meals` twice, so its ingredients are added up twice here.
  const groups = buildShoppingList(meals);

  // Success is reported after the copy has resolved. A rejected copy, or an error while the text
  // is built, ends in the error notice instead of an unhandled rejection.
  async function copyShoppingList() {
    try {
      await copyText(buildShoppingCopyText(t, groups, weekRange(monday)));
      showToast({ message: t('mealPlanner.shopping.copied'), icon: 'content_copy' });
    } catch {
      showError(t('mealPlanner.shopping.copyFailed'));
    }
  }

  function share(address: string) {
    // The set compares by reference: one recipe object planned three times counts as one recipe,
    // while two equal copies would count as two.
    const text = buildShoppingShareText(t, groups, new Set(meals).size);
    // Encoding keeps line breaks, `&` and `#` inside the one parameter. The new tab gets neither a
    // handle to this window nor a referrer.
    window.open(address + encodeURIComponent(text), '_blank', 'noopener,noreferrer');
  }

  // Empties the ticks as a whole, including keys whose meal has left the plan. Closing the sheet
  // in its own way calls `onClose` alone, which leaves the ticks as they are.
  function finish() {
    onTick([]);
    onClose();
  }

  return (
    <Sheet
      tall
      title={t('recipes.shoppingListTitle')}
      subtitle={t('recipes.shoppingListSubtitle')}
      onClose={onClose}
    >
      <ShoppingProgressCard
        keys={groups.flatMap(({ items }) => items.map(({ key }) => key))}
        ticked={ticked}
        onTick={onTick}
      />
      {groups.map(({ id, items }) => (
        <section key={id}>
          <h3 className="text-sm font-semibold text-primary">{t(SHOPPING_LABELS[id])}</h3>
          {items.map(({ key, name, amount, occurrences }) => (
            <Checkbox
              key={key}
              checked={ticked.includes(key)}
              onChange={() => onTick(toggled(ticked, key))}
              className="border-b border-outline-variant/60 py-1.5 last:border-0"
            >
              <span className="min-w-0 flex-1">
                <span
                  className={`text-base ${ticked.includes(key) ? 'line-through' : 'text-on-surface'}`}
                >
                  {name}
                </span>{' '}
                {occurrences > 1 && (
                  <span className="text-xs whitespace-nowrap">
                    {t('mealPlanner.shopping.times', { n: occurrences })}
                  </span>
                )}
              </span>
              <span className="max-w-2/5 text-right font-semibold tabular-nums">
                {translateUnits(t, amount)}
              </span>
            </Checkbox>
          ))}
        </section>
      ))}
      <div data-footer>
        <div className="-mx-2 -mt-2 mb-1.5 flex overflow-x-auto *:mx-auto *:-outline-offset-2">
          <PillButton
            tone="plain"
            className="max-[22rem]:px-1"
            icon="content_copy"
            onClick={copyShoppingList}
          >
            {t('mealPlanner.shopping.copy')}
          </PillButton>
          {MESSENGERS.map(({ name, icon, address }) => (
            <PillButton
              tone="plain"
              key={name}
              className="max-[22rem]:px-1"
              icon={icon}
              onClick={() => share(address)}
            >
              {name}
            </PillButton>
          ))}
        </div>
        <PrimaryButton onClick={finish}>{t('recipes.shoppingDone')}</PrimaryButton>
      </div>
    </Sheet>
  );
}

function ShoppingProgressCard({ keys, ticked, onTick }: Ticks & { keys: string[] }) {
  const { t } = useTranslation();
  const total = keys.length;
  // Counts the keys on the list that are ticked, not the ticks: with the keys `sal` and `pollo`
  // and the ticks `sal` and `pan`, 1 of 2 is done. So `done` can't exceed `total`, and `done ===
  // total` reliably means that all is ticked.
  const done = keys.filter((key) => ticked.includes(key)).length;
  const percent = percentOf(done, total);
  return (
    <div className="flex flex-col gap-2 rounded-2xl bg-surface-container p-4">
      <p className="flex justify-between gap-2 text-sm font-semibold tabular-nums">
        {t('mealPlanner.shopping.progress', { done, total })}
        <span>{percent}%</span>
      </p>
      <ProgressBar value={percent} />
      {total > 0 && (
        <PillButton
          tone="plain"
          className="-mr-2 -mb-3 self-end"
          onClick={() => onTick(done === total ? [] : keys)}
        >
          {t(done === total ? 'mealPlanner.shopping.untickAll' : 'mealPlanner.shopping.tickAll')}
        </PillButton>
      )}
    </div>
  );
}
