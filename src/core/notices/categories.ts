/** Other texts may arrive as a category; they are kept, and look like `system`. */
export type NotificationCategory =
  | 'academic'
  | 'finance'
  | 'calendar'
  | 'support'
  | 'fitness'
  | 'recipe'
  | 'announcement'
  | 'system';

export const categoryIcons: Record<NotificationCategory, string> = {
  academic: 'school',
  finance: 'payments',
  calendar: 'calendar_today',
  support: 'support_agent',
  fitness: 'fitness_center',
  recipe: 'restaurant',
  announcement: 'campaign',
  system: 'notifications',
};

export const knownCategory = (category: string): NotificationCategory =>
  Object.hasOwn(categoryIcons, category) ? (category as NotificationCategory) : 'system';
