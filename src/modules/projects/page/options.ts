/*
 * Joins each stored status, priority and stage to a translated label, an icon and a text colour.
 * The look tables are keyed by the stored value, and the choice functions merge one entry with a
 * label from the translator they are given. Lists follow the order of the vocabulary arrays, not
 * that of the tables.
 */
import type { Translate } from '@/core/texts';
import { CATEGORY_ICONS } from '../rules/categories';
import { PRIORITY_QUADRANTS, PROJECT_STATUSES, TASK_STAGES } from '../rules/vocabulary';

export interface Choice<Value> {
  value: Value;
  label: string;
  icon: string;
  /** A text colour; tints are taken from it. */
  color: string;
}

const GREY = 'text-on-surface-variant';

/**
 * statusChoices looks up each member of PROJECT_STATUSES here, so a status added there without a
 * look fails the type check.
 */
const STATUS_LOOKS = {
  Active: { icon: 'play_circle', color: 'text-green-600' },
  Backlog: { icon: 'inventory_2', color: GREY },
  Completed: { icon: 'check_circle', color: 'text-blue-600' },
};

const STAGE_LOOKS = {
  backlog: { icon: 'inventory_2', color: GREY },
  todo: { icon: 'format_list_bulleted', color: 'text-blue-600' },
  in_progress: { icon: 'trending_up', color: 'text-amber-600' },
  review: { icon: 'rate_review', color: 'text-purple-600' },
  done: { icon: 'check_circle', color: 'text-emerald-600' },
};

const PRIORITY_LOOKS = {
  urgent_important: { icon: 'priority_high', color: 'text-red-600' },
  not_urgent_important: { icon: 'event_upcoming', color: 'text-blue-600' },
  urgent_not_important: { icon: 'alt_route', color: 'text-amber-600' },
  not_urgent_not_important: { icon: 'cancel', color: GREY },
};

export const VIEW_ICONS = { list: 'view_list', kanban: 'view_kanban', eisenhower: 'grid_view' };

/**
 * 'Active' gives the text key projectsPage.statuses.Active, the play_circle icon and green.
 */
export const statusChoice = (t: Translate, value: keyof typeof STATUS_LOOKS) => ({
  value,
  label: t(`projectsPage.statuses.${value}`),
  ...STATUS_LOOKS[value],
});

export const priorityChoice = (t: Translate, value: keyof typeof PRIORITY_LOOKS) => ({
  value,
  label: t(`projectsPage.priorities.${value}`),
  ...PRIORITY_LOOKS[value],
});

export const statusChoices = (t: Translate) =>
  PROJECT_STATUSES.map((value) => statusChoice(t, value));

export const priorityChoices = (t: Translate) =>
  PRIORITY_QUADRANTS.map((value) => priorityChoice(t, value));

export const stageChoices = (t: Translate) =>
  TASK_STAGES.map((value) => ({
    value,
    label: t(`projectsPage.stages.${value}`),
    ...STAGE_LOOKS[value],
  }));

/**
 * The icon name is its own value here, so these entries carry no `value` and no colour.
 */
export const iconChoices = (t: Translate) =>
  CATEGORY_ICONS.map((icon) => ({ icon, label: t(`projectsPage.icons.${icon}`) }));
