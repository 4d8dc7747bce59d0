/*
 * Pins down how headings get their addresses and how a key finds its heading again. The cases
 * follow a text's path: repair of bold headings, slugs, unique ids and numbers, then the lookup
 * with its fallbacks.
 */
import { expect, test } from 'vitest';
import {
  findSection,
  normaliseLegalMarkdown,
  readContents,
  readLegalLinks,
  slugifyHeading,
} from './sections';

// The last title has no usable character and gives an empty slug, which `headingNamer` replaces
// with 'seccion'.
test.each([
  ['¿Qué son las cookies?', 'que-son-las-cookies'],
  ['1. Datos Personales', '1-datos-personales'],
  ['Términos & Condiciones', 'terminos-condiciones'],
  ['Datos_del usuario', 'datos-del-usuario'],
  ['Año\u00a0nuevo', 'ano-nuevo'],
  ['¿?', ''],
])('%s is addressed as %j', (title, slug) => {
  expect(slugifyHeading(title)).toBe(slug);
});

// Repaired headings come out at level two, whatever their marks were.
test.each([
  ['**## 5. Título**', '## 5. Título'],
  ['**# Título\n\n**\ntexto', '## Título\ntexto'],
  ['a\n**### Uno**\nb', 'a\n## Uno\nb'],
  ['**## Sin cierre\ntexto', '## Sin cierre\ntexto'],
  ['**Solo** negrita', '**Solo** negrita'],
  [undefined, ''],
])('%j reads as %j', (text, normal) => {
  expect(normaliseLegalMarkdown(text)).toBe(normal);
});

const contentsOf = (text: string) => readContents(text, readLegalLinks(text));

test('repeated and nameless headings keep apart', () => {
  // Bold marks do not make a title different, so the third 'Uso' counts as a repeat. Four marks
  // are too deep for the contents.
  const text = ['# Uso', '## Uso', '### **Uso**', '## ¿?', '## !', '#### Cuatro'].join('\n');
  expect(contentsOf(text).map(({ id, level }) => `${level} ${id}`)).toEqual([
    '1 uso',
    '2 uso-1',
    '3 uso-2',
    '2 seccion',
    '2 seccion-1',
  ]);
});

// A number counts when a dot or a space follows it.
test.each([
  ['12. Ley aplicable', '12'],
  ['12 Ley aplicable', '12'],
  ['12ª Ley', undefined],
  ['2026', undefined],
])('the number of "%s" is %s', (title, number) => {
  expect(contentsOf(`## ${title}`)[0]?.number).toBe(number);
});

/**
 * Two links name section 3. The later one sets its alias, 'empleo', while 'uso' still arrives
 * through the number stored with its link.
 */
const documentText = [
  '# AVISO',
  '[1. Datos](#datos) [**3. Uso**](##USO) [Pagos](#pagos) [3. Uso](#empleo)',
  '## 1. Datos',
  '## 3. Uso',
  '## 7. Pagos y cobros',
].join('\n');

test.each([
  ['1-datos', '1-datos'],
  ['uso', '3-uso'],
  ['empleo', '3-uso'],
  ['3', '3-uso'],
  ['pagos', '7-pagos-y-cobros'],
  ['sobre-el-aviso', 'aviso'],
  ['nada', undefined],
])('#%s leads to %s', (key, id) => {
  const links = readLegalLinks(documentText);
  const headings = readContents(documentText, links).map((entry) => ({
    id: entry.id,
    slug: entry.id,
    alias: entry.alias ?? '',
    number: entry.number ?? '',
    text: entry.title,
  }));
  expect(findSection(headings, key, links)?.id).toBe(id);
});
