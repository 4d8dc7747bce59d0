export type Language = 'es' | 'en';

/** A paragraph, a link, something to copy, or small print. */
export type Block = string | { link: string; label: string } | { code: string } | { note: string };

export const languageOf = (value: unknown): Language => (value === 'en' ? 'en' : 'es');

export const escapeHtml = (text: string) =>
  text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);

/** Whoever gives somebody else's address must not write to them: no links, no long texts. */
const isName = /^[\p{L}\p{M} '’-]{1,60}$/u;

export function greet(language: Language, given: unknown): string {
  const name = isName.test(String(given ?? '')) ? String(given).trim() : '';
  return language === 'en' ? `Hi${name && ` ${name}`},` : `Hola${name && `, ${name}`}:`;
}

/**
 * What somebody else wrote, without anything that a mail program could make a link of: addresses
 * and long numbers.
 */
export const withoutLinks = (text: string): string =>
  text
    .replace(/[^\p{L}\p{M}\d\s'’",!?¿¡()-]+|\d([^\p{L}\d]*\d){5,}/gu, ' ')
    .replace(/\s+/g, ' ')
    .slice(0, 100)
    .trim();

function asText(block: Block): string {
  if (typeof block === 'string') return block;
  if ('link' in block) return block.link;
  return 'code' in block ? block.code : block.note;
}

function asHtml(block: Block): string {
  const safe = escapeHtml(asText(block));
  if (typeof block === 'string') return `<p>${safe.replace(/\r?\n/g, '<br>')}</p>`;
  if ('link' in block) {
    return `<p style="margin:28px 0"><a href="${safe}" style="display:inline-block;padding:12px 24px;background:#3a3ac8;color:#fff;border-radius:999px;text-decoration:none;font-weight:600">${escapeHtml(block.label)}</a></p>`;
  }
  if ('note' in block) return `<p style="font-size:14px;color:#5b5b66">${safe}</p>`;
  return `<p style="padding:12px 16px;background:#f4f4f7;border-radius:12px;font-family:ui-monospace,monospace;font-weight:600;white-space:pre-line">${safe}</p>`;
}

/** Every text is escaped here, whoever wrote it. */
export function layOut(language: Language, subject: string, blocks: Block[]) {
  const text = [...blocks.map(asText), 'Corvelle'].join('\n\n');
  const html = `<!doctype html>
<html lang="${language}">
<body style="margin:0;padding:32px 16px;background:#f4f4f7;color:#1d1d24;font:16px/1.6 system-ui,sans-serif">
<div style="max-width:480px;margin:auto;padding:32px;background:#fff;border-radius:20px">
<p style="margin:0 0 24px;font-size:20px;font-weight:700">Corvelle</p>
${blocks.map(asHtml).join('\n')}
</div>
</body>
</html>`;
  return { subject: subject.replace(/\s+/g, ' '), text, html };
}
