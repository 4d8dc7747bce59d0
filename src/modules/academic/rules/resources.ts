/*
 * Holds the rules for study resources: which kind a file is, what it is called when downloaded,
 * where it is stored and which address a link means. The extension is the shared piece, since
 * icon, badge and download name all derive from getResourceExtension.
 */
import { isSafeHttpUrl } from '@/core/security';

export const RESOURCE_CATEGORIES = [
  'clases',
  'talleres',
  'examenes',
  'lecturas',
  'others',
] as const;
export type ResourceCategory = (typeof RESOURCE_CATEGORIES)[number];

export const ACCEPTED_FILES = '.pdf,.doc,.docx,.ppt,.pptx,.xls,.xlsx,.txt,.md,image/*';

interface Described {
  title: string;
  type: string;
  url: string | null;
}

/**
 * The extension must end the text or stand before a query or fragment: `report.docx?download=1`
 * gives docx, and `a.b.pdf` gives pdf, not b.
 */
const EXTENSION = /\.([a-z0-9]+)(?:[?#]|$)/i;
const KNOWN_WORD =
  /\b(pdf|docx?|xlsx?|pptx?|zip|rar|png|jpe?g|mp4|mp3|txt|csv|sql|json|py|java|cpp)\b/i;

export function getResourceExtension({ title, type, url }: Described): string {
  if (type === 'link') return 'link';
  // The stored file is asked before the title, and a bare word such as "csv" in "Tabla csv final"
  // counts only when neither has an extension.
  const found = url?.match(EXTENSION) ?? title.match(EXTENSION) ?? title.match(KNOWN_WORD);
  return (found?.[1] ?? (type || 'file')).toLowerCase();
}

const FILE_KINDS = [
  { extensions: 'link', icon: 'link', color: 'bg-blue-500/10 text-blue-500' },
  { extensions: 'pdf', icon: 'picture_as_pdf', color: 'bg-red-500/10 text-red-500' },
  {
    extensions: 'doc docx rtf txt odt',
    icon: 'description',
    color: 'bg-blue-500/10 text-blue-600',
  },
  {
    extensions: 'xls xlsx csv ods',
    icon: 'table_chart',
    color: 'bg-emerald-500/10 text-emerald-600',
  },
  { extensions: 'ppt pptx odp', icon: 'slideshow', color: 'bg-orange-500/10 text-orange-600' },
  {
    extensions: 'jpg jpeg png gif webp svg',
    icon: 'image',
    color: 'bg-purple-500/10 text-purple-500',
  },
  { extensions: 'zip rar 7z tar gz', icon: 'folder_zip', color: 'bg-amber-500/10 text-amber-600' },
  { extensions: 'mp4 mov avi mkv webm', icon: 'movie', color: 'bg-pink-500/10 text-pink-500' },
  { extensions: 'mp3 wav ogg m4a flac', icon: 'audiotrack', color: 'bg-teal-500/10 text-teal-600' },
  {
    extensions: 'js jsx ts tsx py java c cpp cs html css json sql php rb go rs sh',
    icon: 'code',
    color: 'bg-indigo-500/10 text-indigo-500',
  },
];
const OTHER_KIND = { icon: 'draft', color: 'bg-surface-container-high text-on-surface-variant' };

export function getResourceFileMeta(resource: Described) {
  const extension = getResourceExtension(resource);
  // Splitting compares whole extensions. A plain text search would find the `c` of a source file
  // inside `doc` and show it as a document.
  const { icon, color } =
    FILE_KINDS.find((kind) => kind.extensions.split(' ').includes(extension)) ?? OTHER_KIND;
  return { icon, color, badge: extension.toUpperCase() };
}

export function downloadNameOf(resource: Described): string {
  const name = resource.title || 'recurso';
  const extension = getResourceExtension(resource);
  // 'file' means that no extension was found, so nothing is appended. The comparison ignores case,
  // which keeps "Apuntes.PDF" from becoming "Apuntes.PDF.pdf".
  const isComplete = extension === 'file' || name.toLowerCase().endsWith(`.${extension}`);
  return isComplete ? name : `${name}.${extension}`;
}

const PUBLIC_PREFIX = '/object/public/academic_resources/';

/** Older rows hold a file's public address instead of its path. */
export function extractStoragePath(url: string): string {
  // A value without the prefix is already a path and comes back unchanged.
  const at = url.indexOf(PUBLIC_PREFIX);
  return at < 0 ? url : url.slice(at + PUBLIC_PREFIX.length);
}

/**
 * Matches parts of the media type: `application/msword` becomes doc, `image/png` becomes image,
 * and a spreadsheet falls through to file.
 */
export function resourceTypeOf(mediaType: string) {
  if (mediaType.includes('pdf')) return 'pdf';
  if (mediaType.includes('image')) return 'image';
  return mediaType.includes('word') ? 'doc' : 'file';
}

/** The storage refuses accents and blanks in a path. */
export const sanitizeFileName = (name: string) => name.replace(/[^\w.-]/g, '_');

/** The web address that a typed link means, if it is one. */
export function webAddressOf(typed: string | null): string | undefined {
  const text = typed?.trim();
  if (!text) return undefined;
  // A colon before digits is a port, as in `example.org:8080`.
  const address = /^[a-z][a-z0-9+.-]*:(?!\d)/i.test(text) ? text : `https://${text}`;
  // A text with its own scheme gets no https in front, so `data:text/html,x` is judged here as
  // what it is.
  return isSafeHttpUrl(address) ? address : undefined;
}
