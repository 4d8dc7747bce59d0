/**
 * Puts the provider's data in place of names in braces. A line that needs an unknown one is left
 * out, so such a line must be able to go without breaking its paragraph or list.
 */
export const fillLegalText = (text: string, data: Record<string, string>): string =>
  text
    .split('\n')
    .filter((line) => [...line.matchAll(/\{(\w+)\}/g)].every(([, name = '']) => data[name]))
    .join('\n')
    .replace(/\{(\w+)\}/g, (_, name: string) => data[name] ?? '');
