import type { FinanceCategory } from '../data/categories';
import type { MoneyType } from './money';

export const categoryIcon = ({ icon, type }: Pick<FinanceCategory, 'icon' | 'type'>) =>
  icon || (type === 'income' ? 'payments' : 'shopping_bag');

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
