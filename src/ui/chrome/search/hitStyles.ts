/*
 * Chooses the icon and colours of a hit. Resources are styled by their kind of file, finance rows
 * by income or expense, and the others by the row's own colour or, without one, in the theme's
 * primary colour. A style carries its colours as classes or as CSS values, and the hit applies
 * whichever are set.
 */
import { resolveColorBackground } from '../../colors';
import type { SearchRow, SearchSource } from './sources';

/** Icon on its tile, and the bar at the left edge; each as CSS classes, or as a colour of the row itself. */
export interface HitStyle {
  icon: string;
  iconClass?: string;
  tileClass?: string;
  accentClass?: string;
  color?: string;
  tileColor?: string;
  accent?: string;
}

interface FileKind {
  name: RegExp;
  /**
   * Lower case, as the row's category is lowered before it is compared.
   */
  categories: string[];
  icon: string;
  /**
   * The middle part of class names: 'rose' becomes text-rose-500 and bg-rose-500/15.
   */
  hue: string;
  accent: string;
}

/** The first that fits: a link to a PDF is a PDF. */
const fileKinds: FileKind[] = [
  {
    name: /\.pdf$/,
    categories: ['pdf'],
    icon: 'picture_as_pdf',
    hue: 'rose',
    accent: '#f43f5e',
  },
  {
    name: /\.docx?$/,
    categories: ['document', 'doc'],
    icon: 'description',
    hue: 'blue',
    accent: '#3b82f6',
  },
  {
    name: /\.(xlsx?|csv)$/,
    categories: ['spreadsheet'],
    icon: 'table_chart',
    hue: 'emerald',
    accent: '#10b981',
  },
  {
    name: /\.pptx?$/,
    categories: ['presentation'],
    icon: 'slideshow',
    hue: 'amber',
    accent: '#f59e0b',
  },
  {
    name: /\.(png|jpe?g|webp|gif|svg)$/,
    categories: ['image'],
    icon: 'image',
    hue: 'purple',
    accent: '#a855f7',
  },
  {
    name: /^https?:\/\//,
    categories: ['link'],
    icon: 'link',
    hue: 'cyan',
    accent: '#06b6d4',
  },
  {
    name: /\.(zip|rar|7z|tar|gz)$/,
    categories: [],
    icon: 'folder_zip',
    hue: 'orange',
    accent: '#f97316',
  },
  {
    name: /\.([jt]sx?|py|java|cpp|c|html|css|json|sql)$/,
    categories: ['code'],
    icon: 'code',
    hue: 'indigo',
    accent: '#6366f1',
  },
];

/**
 * Sets no accent, so these hits have no bar at the left edge.
 */
const plain = (icon: string): HitStyle => ({
  icon,
  iconClass: 'text-primary',
  tileClass: 'bg-primary/15',
});

const inHue = (icon: string, hue: string, accent: string): HitStyle => ({
  icon,
  iconClass: `text-${hue}-500`,
  tileClass: `bg-${hue}-500/15`,
  accent,
});

function fileStyle({ file_path, url, title, category }: SearchRow): HitStyle {
  // The path comes before the link, and the link before the title; empty strings are passed over
  // too. Lower case lets "Notes.PDF" match the patterns.
  const name = (file_path || url || title || '').toLowerCase();
  // Name and category are tested together, entry by entry, so an earlier category beats a later
  // name: a .docx file in the category "pdf" counts as a PDF. A link to a .zip stays a link,
  // because links come before archives.
  const kind = fileKinds.find(
    (candidate) =>
      candidate.name.test(name) || candidate.categories.includes((category ?? '').toLowerCase()),
  );
  return kind ? inHue(kind.icon, kind.hue, kind.accent) : plain('attach_file');
}

export function styleOf(
  { key, icon }: Pick<SearchSource, 'key' | 'icon'>,
  row: SearchRow,
): HitStyle {
  if (key === 'resources') return fileStyle(row);
  if (key === 'finance') {
    // Whatever isn't income counts as an expense, in step with the minus sign of the second line.
    return row.type === 'income'
      ? inHue('trending_up', 'emerald', '#10b981')
      : inHue('trending_down', 'rose', '#f43f5e');
  }
  const { color } = row;
  if (!color) return plain(icon);
  // The two digits added are the alpha, 0x25 of 255 or about 15%, which needs a colour of six
  // digits: #3b82f6 gives #3b82f625.
  if (color.startsWith('#')) return { icon, color, tileColor: `${color}25`, accent: color };
  // A colour that isn't hex is turned into a background class, from which the others are made:
  // bg-blue-500 gives text-blue-500 for the icon and bg-blue-500/20 for the tile.
  const background = resolveColorBackground(color);
  return {
    icon,
    iconClass: background.replace('bg-', 'text-'),
    tileClass: `${background}/20`,
    accentClass: background,
  };
}
