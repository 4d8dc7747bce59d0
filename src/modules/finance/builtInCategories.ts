/*
 * Provides a fixed set of expense and income categories, shaped as complete `FinanceCategory` rows
 * so that they can be used wherever stored ones are.
 */
import type { FinanceCategory } from './categories';
import type { MoneyType } from './rules';

/**
 * Fills in the fields that are the same for each entry. The id is written out and not generated,
 * so that an entry keeps it from one load to the next.
 */
const row = (id: string, type: MoneyType, icon: string, name: string): FinanceCategory => ({
  id,
  type,
  icon,
  name,
  user_id: '',
  color: null,
  is_default: true,
});

/** Stand in while an account has no categories at all, or they can't be read. */
export const builtInCategories: FinanceCategory[] = [
  row('6b7f44cd-e649-4a39-ae02-51015ab3894e', 'expense', 'restaurant', 'Comida'),
  row('7da0abe6-89e6-4c80-aa97-e0202f1814c2', 'expense', 'directions_car', 'Transporte'),
  row('cbfe82fe-4ebe-4daa-a8f3-cca42ad85bc0', 'expense', 'shopping_bag', 'Otros Gastos'),
  row('62f41776-ad8d-4852-88a9-186582fb9b91', 'expense', 'movie', 'Entretenimiento'),
  row('3bc878ca-7465-447d-917a-0267e8752280', 'expense', 'favorite', 'Salud'),
  row('b2380c3f-2c18-4624-ac63-cf848072a562', 'income', 'payments', 'Salario'),
  row('3533d2b6-04fc-4b74-91a8-d16418226ad8', 'income', 'work', 'Freelance'),
  row('89748b2d-fe54-420f-b1e9-b61f096fc60f', 'income', 'trending_up', 'Otros Ingresos'),
  row('00427a90-fd48-4a27-9d48-8f54b550b966', 'income', 'redeem', 'Regalos'),
];
