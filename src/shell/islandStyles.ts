/*
 * Gives each notification category its fixed look, as plain data without logic. A lookup by
 * category yields utility classes for the surfaces and one separate colour value.
 */
import type { NotificationCategory } from '@/core/notices';

interface IslandStyle {
  /** The colours of the category's badge and of the tile around the icon. */
  tint: string;
  /**
   * A CSS colour with its own opacity, not a class name like those in `tint`.
   */
  glow: string;
}

/**
 * The Record type makes a category without an entry a compile error. The classes are written out
 * in full because Tailwind finds them by scanning the source text.
 */
export const islandStyles: Record<NotificationCategory, IslandStyle> = {
  academic: {
    tint: 'bg-indigo-500/15 border-indigo-500/30 text-indigo-400',
    glow: 'rgba(99, 102, 241, 0.4)',
  },
  finance: {
    tint: 'bg-emerald-500/15 border-emerald-500/30 text-emerald-400',
    glow: 'rgba(16, 185, 129, 0.4)',
  },
  calendar: {
    tint: 'bg-sky-500/15 border-sky-500/30 text-sky-400',
    glow: 'rgba(14, 165, 233, 0.4)',
  },
  support: {
    tint: 'bg-amber-500/15 border-amber-500/30 text-amber-400',
    glow: 'rgba(245, 158, 11, 0.4)',
  },
  fitness: {
    tint: 'bg-rose-500/15 border-rose-500/30 text-rose-400',
    glow: 'rgba(244, 63, 94, 0.4)',
  },
  recipe: {
    tint: 'bg-orange-500/15 border-orange-500/30 text-orange-400',
    glow: 'rgba(234, 88, 12, 0.4)',
  },
  announcement: {
    tint: 'bg-purple-500/15 border-purple-500/30 text-purple-400',
    glow: 'rgba(168, 85, 247, 0.4)',
  },
  system: {
    tint: 'bg-primary/15 border-primary/30 text-primary',
    glow: 'rgba(99, 102, 241, 0.3)',
  },
};
