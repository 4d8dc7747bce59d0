import { config } from '@/core/config';
import type { Language } from '@/core/texts';

/** The text travels in the address, and long addresses are refused. */
const LONGEST_QUERY = 1500;

/** Where to cut, best first: after a paragraph, a line, a sentence, a word, any character. */
const CUTS = [/(?<=\n\n)/, /(?<=\n)/, /(?<=[.!?] )/, /(?<= )/, /(?:)/u];

const fits = (text: string) => encodeURIComponent(text).length <= LONGEST_QUERY;

/** Pieces that each fit into a request and, joined, are the text again. */
function splitForRequests(text: string, [cut, ...finer] = CUTS): string[] {
  if (!cut || fits(text)) return [text];
  const pieces = [''];
  for (const part of text.split(cut).flatMap((one) => splitForRequests(one, finer))) {
    pieces.push(fits(pieces.at(-1) + part) ? pieces.pop() + part : part);
  }
  return pieces;
}

async function translatePiece(piece: string, target: Language, timeoutMs: number) {
  const words = piece.trim();
  if (!words) return piece;
  const query = `client=gtx&sl=auto&tl=${target}&dt=t&q=${encodeURIComponent(words)}`;
  const origin = config.translationOrigin || location.origin;
  const response = await fetch(`${origin}/translate_a/single?${query}`, {
    signal: AbortSignal.timeout(timeoutMs),
  });
  const [segments] = (await response.json()) as [[string][]];
  const translated = segments.map(([text]) => text).join('');
  if (!translated) throw new Error('The translation is empty');
  // The service drops the line breaks around a piece, which Markdown needs.
  return piece.replace(words, () => translated);
}

export interface Translation {
  /** The source text, whole, when any of it could not be translated. */
  text: string;
  isTranslated: boolean;
}

export async function machineTranslate(
  text: string,
  target: Language,
  timeoutMs = 20_000,
): Promise<Translation> {
  try {
    let translated = '';
    for (const piece of splitForRequests(text)) {
      translated += await translatePiece(piece, target, timeoutMs);
    }
    return { text: translated, isTranslated: true };
  } catch (error) {
    console.warn('Translation error:', error);
    return { text, isTranslated: false };
  }
}

/** For short texts, whose author waits in a form. */
export const machineTranslateBounded = (text: string, target: Language) =>
  machineTranslate(text, target, 2500);
