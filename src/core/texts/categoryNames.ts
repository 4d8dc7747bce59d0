/**
 * Maps the stored Spanish names to English for every language but `es`. A name that is not an own
 * key here, such as one a user typed, comes back unchanged.
 */
const english: Partial<Record<string, string>> = {
  Comida: 'Food',
  Transporte: 'Transport',
  Entretenimiento: 'Entertainment',
  Salario: 'Salary',
  Freelance: 'Freelance',
  Regalos: 'Gifts',
  'Otros Ingresos': 'Other Incomes',
  'Otros Gastos': 'Other Expenses',
  Universidad: 'University',
  Tecnología: 'Technology',
  Suscripciones: 'Subscriptions',
  Vivienda: 'Housing',
  Educación: 'Education',
  Compras: 'Shopping',
  Salud: 'Health',
  Inversiones: 'Investments',
  Otros: 'Other',
};

/** The default categories are stored in Spanish. */
export const translateCategoryName = (name: string, language: string) =>
  (language !== 'es' && Object.hasOwn(english, name) && english[name]) || name;
