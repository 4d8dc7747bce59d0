import { COLOR_NAMES, resolveColorStyle } from '@/ui/colors';

export const DEFAULT_CALENDAR_COLOR = 'blue';

/** An event stores the classes of a chosen colour, and the id of one that was picked at random. */
export const EVENT_COLORS = [
  { id: 'black', classes: 'bg-primary text-on-primary' },
  { id: 'gray', classes: 'bg-surface-container-high text-primary' },
  ...COLOR_NAMES.map((id) => ({ id, classes: resolveColorStyle(id).solid })),
];

export const randomEventColor = () =>
  EVENT_COLORS[Math.floor(Math.random() * EVENT_COLORS.length)]?.id ?? DEFAULT_CALENDAR_COLOR;

const HEATMAP_PALETTE = [
  'bg-primary',
  'bg-blue-500',
  'bg-emerald-500',
  'bg-purple-500',
  'bg-amber-500',
  'bg-rose-500',
];

/** Background and text classes of the habit at this position of the list. */
export const habitColor = (color: string | null, position: number) =>
  resolveColorStyle(color || HEATMAP_PALETTE[position % HEATMAP_PALETTE.length]).solid;
