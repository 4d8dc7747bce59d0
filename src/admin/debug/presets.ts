/*
 * Holds the sample notifications of the debug page, grouped by module, as plain data without
 * logic. The push panel draws a section for each group and a card for each preset, and a chosen
 * preset becomes the starting point of its form.
 */
import type { NotificationAction, NotificationCategory } from '@/core/notices';
import type { Tone } from '../shared/tones';

export interface NotificationPreset {
  /**
   * Unique across all groups, not just within one: the panel marks the card whose id equals that
   * of the form, so a repeated id would mark two.
   */
  id: string;
  title: string;
  body: string;
  icon: string;
  /**
   * A path within the app, such as '/recipes', not a full address.
   */
  link: string;
  /**
   * The two academic presets have none, so whoever reads it must cope with undefined.
   */
  category?: NotificationCategory;
  /**
   * Narrower than the shared type: each action needs an `actionId` here, like 'view_ticket' of the
   * support preset.
   */
  actions?: (NotificationAction & { actionId: string })[];
}

interface NotificationPresetGroup {
  /**
   * Serves as the React key in the panel as well as the heading, so no two groups may share it.
   */
  name: string;
  icon: string;
  tone: Tone;
  /**
   * May be empty, as for 'Autocuidado': the group is then shown as still to come.
   */
  presets: NotificationPreset[];
}

/**
 * Has a name of its own so that it can be used apart from the groups. The first group contains
 * this same object, so its id and words can't drift apart from the card's.
 */
export const FIRST_PRESET: NotificationPreset = {
  id: 'academic_class',
  title: 'Clase de Cálculo Multivariable',
  body: 'Tu clase comienza en 15 minutos.',
  icon: 'school',
  link: '/academic',
};

/**
 * Shared by the three meals. `as const` keeps 'recipe' a literal, since a plain string wouldn't
 * fit a `category` that takes only certain words. It is spread last in each preset, so it would
 * win over a link or category written before it.
 */
const MEAL = { link: '/recipes', category: 'recipe' } as const;

/**
 * The order here is the order on screen. A new preset or group needs no change in the panel, which
 * derives the cards and the counts from this list.
 */
export const PRESET_GROUPS: NotificationPresetGroup[] = [
  {
    name: 'Académico',
    icon: 'school',
    tone: 'blue',
    presets: [
      FIRST_PRESET,
      {
        id: 'academic_assignment',
        title: 'Recordatorio: Proyecto Final',
        body: 'Se entrega en 30 minutos.',
        icon: 'assignment_turned_in',
        link: '/academic',
      },
    ],
  },
  {
    name: 'Calendario',
    icon: 'calendar_month',
    tone: 'emerald',
    presets: [
      {
        id: 'calendar_event',
        title: 'Recordatorio: Reunión de Equipo',
        body: 'Tu evento comienza en 15 minutos.',
        icon: 'calendar_today',
        link: '/calendar',
        category: 'calendar',
      },
    ],
  },
  {
    name: 'Soporte',
    icon: 'support_agent',
    tone: 'purple',
    presets: [
      {
        id: 'support_ticket',
        title: 'Actualización de Ticket',
        body: 'Hemos respondido a tu ticket: Problema de Sincronización',
        icon: 'support_agent',
        link: '/support/tickets',
        category: 'support',
        actions: [{ actionId: 'view_ticket', title: 'Ver Respuesta', icon: 'visibility' }],
      },
    ],
  },
  {
    name: 'Sistema',
    icon: 'campaign',
    tone: 'primary',
    presets: [
      {
        id: 'system_announcement',
        title: 'Notificación de Prueba',
        body: 'Esta es una notificación push de prueba.',
        icon: 'notifications_active',
        link: '/dashboard',
        category: 'system',
      },
    ],
  },
  {
    name: 'Fitness',
    icon: 'fitness_center',
    tone: 'amber',
    presets: [
      {
        id: 'fitness_workout_reminder',
        title: 'Recordatorio de Entrenamiento',
        body: 'Es hora de tu sesión de entrenamiento de hoy. ¡Mantén tu constancia!',
        icon: 'fitness_center',
        link: '/fitness',
        category: 'fitness',
      },
    ],
  },
  {
    name: 'Finanzas',
    icon: 'payments',
    tone: 'success',
    presets: [
      {
        id: 'finance_recurring_payment',
        title: 'Recordatorio: Pago Recurrente Próximo',
        body: 'Tienes un pago programado (Suscripción Netflix - $15.000) en 2 días.',
        icon: 'payments',
        link: '/finance',
        category: 'finance',
      },
    ],
  },
  {
    name: 'Nutrición',
    icon: 'restaurant',
    tone: 'rose',
    presets: [
      {
        id: 'nutrition_breakfast',
        title: 'Recordatorio de Desayuno',
        body: 'Hora del desayuno. Revisa tus recetas preparadas para iniciar el día con energía.',
        icon: 'breakfast_dining',
        ...MEAL,
      },
      {
        id: 'nutrition_lunch',
        title: 'Recordatorio de Almuerzo',
        body: 'Hora de almorzar. Revisa tus recetas y mantén tus metas nutricionales.',
        icon: 'lunch_dining',
        ...MEAL,
      },
      {
        id: 'nutrition_dinner',
        title: 'Recordatorio de Cena',
        body: 'Hora de la cena. Registra tus alimentos para cerrar tu jornada nutricional.',
        icon: 'dinner_dining',
        ...MEAL,
      },
    ],
  },
  { name: 'Autocuidado', icon: 'spa', tone: 'teal', presets: [] },
];
