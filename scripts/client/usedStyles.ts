import postcss, { type Container } from 'postcss';

const words = (text: string) => text.match(/[^\s"'=<>]+/g) ?? [];

/** What a selector asks of a document's classes, ids and data attributes. */
const needs = (selector: string) =>
  [...selector.matchAll(/[.#]((?:\\[\da-f]{1,6}\s?|\\.|[\w-])+)/gi)].map(([, name = '']) =>
    name
      .replace(/\\([\da-f]{1,6})\s?/gi, (_, code) =>
        String.fromCodePoint(Number.parseInt(code, 16)),
      )
      .replace(/\\(.)/g, '$1'),
  );

const isEmpty = (node: Container) => node.nodes?.length === 0;

/** Keeps the rules of a stylesheet that can apply to this markup, whichever theme is chosen. */
export function usedStyles(css: string, markup: string): string {
  const there = new Set(words(markup));
  const isThere = (name: string) => there.has(name) || name === 'dark' || name.startsWith('theme-');
  const root = postcss.parse(css);

  root.walkRules((rule) => {
    // Steps of an animation have no selectors.
    if (
      rule.parent?.type === 'atrule' &&
      'name' in rule.parent &&
      /keyframes/.test(String(rule.parent.name))
    )
      return;
    rule.selectors = rule.selectors.filter((selector) => {
      // The classes inside `:not(...)` needn't occur in the page for the rule to apply.
      const asked = selector.replace(/:not\((?:[^()]|\([^()]*\))*\)/g, '');
      return needs(asked).every(isThere);
    });
    if (rule.selectors.join('') === '') rule.remove();
  });

  dropUnnamed(root);
  root.walkAtRules((rule) => {
    if (rule.nodes && isEmpty(rule)) rule.remove();
  });
  return root.toString();
}

/** Animations, registered properties and variables that no rule mentions any more. */
function dropUnnamed(root: Container) {
  let used = root.toString();
  root.walkDecls(/^--/, (declaration) => {
    if (!used.includes(`var(${declaration.prop}`)) declaration.remove();
  });
  used = root.toString();
  root.walkAtRules('property', (rule) => {
    if (!used.includes(`var(${rule.params}`)) rule.remove();
  });
  root.walkAtRules(/keyframes$/, (rule) => {
    if (!new RegExp(`(?<!@keyframes |[\\w-])${rule.params}(?![\\w-])`).test(used)) rule.remove();
  });
  root.walkRules((rule) => {
    if (isEmpty(rule)) rule.remove();
  });
}
