/*
 * Holds the category data the finance screens fall back on: a default icon for each type, a set of
 * built-in categories, and the icons on offer for the user's own. Everything here is constant and
 * works without loading anything.
 */
import type { FinanceCategory } from '../data/categories';
import type { MoneyType } from './money';

/**
 * An empty icon falls back just like null, because of `||`. Only `icon` and `type` are needed, so
 * a transaction without a category can pass a null icon with its own type: income then gives
 * `payments`, anything else `shopping_bag`.
 */
export const categoryIcon = ({ icon, type }: Pick<FinanceCategory, 'icon' | 'type'>) =>
  icon || (type === 'income' ? 'payments' : 'shopping_bag');

/**
 * Fills in the fields that are the same for all built-in categories. The id is passed in and not
 * generated, so a category keeps it from one session to the next.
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

/** The fallback while a user has no categories, or they can't be loaded. */
export const builtInCategories: FinanceCategory[] = [
  row('f15fa498-337a-4768-a456-1531de9e25f8', 'expense', 'restaurant', 'Comida'),
  row('e9a0cf52-759b-41c9-a97d-6af5ff08b30d', 'expense', 'directions_car', 'Transporte'),
  row('a3912c10-e22e-46e1-98ca-8004a5d168c3', 'expense', 'shopping_bag', 'Otros Gastos'),
  row('66fd1fbc-f30e-4511-a56b-768f69b4d0ce', 'expense', 'movie', 'Entretenimiento'),
  row('a0e47a27-b018-4e1b-9953-69dc86b5a2ea', 'expense', 'favorite', 'Salud'),
  row('3afe4680-3307-49ba-8fcd-264175adb8a9', 'income', 'payments', 'Salario'),
  row('90ea75ee-b78d-4f87-8f44-951564e79ca2', 'income', 'work', 'Freelance'),
  row('39e6856d-f2df-4009-85fb-b56d931258a2', 'income', 'trending_up', 'Otros Ingresos'),
  row('4ac89833-9f4d-4776-881d-e37a8b27ffa1', 'income', 'redeem', 'Regalos'),
];

/** Offered for the user's own categories; the first is the default. */
export const expenseCategoryIcons = [
  'restaurant',
  'fastfood',
  'local_cafe',
  'local_bar',
  'shopping_cart',
  'shopping_bag',
  'checkroom',
  'directions_car',
  'local_gas_station',
  'directions_bus',
  'local_taxi',
  'flight',
  'home',
  'bolt',
  'water_drop',
  'wifi',
  'movie',
  'sports_esports',
  'fitness_center',
  'favorite',
  'medical_services',
  'school',
  'menu_book',
  'laptop_mac',
  'notifications_active',
  'receipt_long',
  'credit_card',
  'pets',
  'redeem',
  'volunteer_activism',
  'handyman',
  'category',
] as const;

/**
 * The counterpart for income categories. An icon may be in both lists, as `redeem` is. `as const`
 * keeps the names as literal types, so a type can be derived from the list.
 */
export const incomeCategoryIcons = [
  'payments',
  'account_balance_wallet',
  'work',
  'store',
  'point_of_sale',
  'trending_up',
  'show_chart',
  'query_stats',
  'redeem',
  'military_tech',
  'celebration',
  'home_work',
  'real_estate_agent',
  'price_check',
  'savings',
  'account_balance',
  'paid',
  'monetization_on',
] as const;
