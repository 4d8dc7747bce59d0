import { posix } from 'node:path';
import ts from 'typescript';
import { isTest, type Sources } from './parse.ts';

/** The top folders that each may import besides itself. The files directly in `src/` may import all. */
const LAYERS: Record<string, string[]> = {
  core: [],
  workers: ['core'],
  ui: ['core'],
  shell: ['core', 'ui'],
  sync: ['core', 'ui'],
  modules: ['core', 'ui', 'shell'],
  pages: ['core', 'ui', 'shell'],
  admin: ['core', 'ui', 'shell', 'pages'],
};

/** The modules that a folder may use, through their `index.ts`. */
const MODULE_USERS: Record<string, string[] | 'all'> = {
  'modules/selfcare': ['recipes'],
  'modules/calendar': ['academic', 'selfcare'],
  admin: ['support', 'recipes'],
  'pages/home': 'all',
};

interface Import {
  specifier: string;
  /** The imported file, if it is one of the sources. */
  target: string | undefined;
  kind: 'static' | 'dynamic' | 'type';
}

function readImport(node: ts.Node): [ts.Node | undefined, Import['kind']] | undefined {
  if (ts.isImportDeclaration(node))
    return [node.moduleSpecifier, node.importClause?.isTypeOnly ? 'type' : 'static'];
  if (ts.isExportDeclaration(node))
    return [node.moduleSpecifier, node.isTypeOnly ? 'type' : 'static'];
  if (ts.isCallExpression(node) && node.expression.kind === ts.SyntaxKind.ImportKeyword)
    return [node.arguments[0], 'dynamic'];
  return undefined;
}

function importsOf(file: string, sources: Sources): Import[] {
  return (sources.get(file) ?? []).flatMap((node) => {
    const [literal, kind] = readImport(node) ?? [];
    if (!literal || !kind || !ts.isStringLiteralLike(literal)) return [];
    const specifier = literal.text;
    const path = specifier.startsWith('.')
      ? posix.join(posix.dirname(file), specifier)
      : specifier.match(/^@\/(.*)/)?.[1];
    const target = ['', '.ts', '.tsx', '/index.ts']
      .map((ending) => posix.normalize(`${path}${ending}`))
      .find((candidate) => sources.has(candidate));
    return { specifier, target, kind };
  });
}

const layerOf = (file: string) => file.split('/')[0] ?? '';
const moduleOf = (file: string) => file.match(/^modules\/([^/]+)\//)?.[1];

function boundaryFault(file: string, target: string): string | undefined {
  const allowed = LAYERS[layerOf(file)];
  const module = moduleOf(target);
  if (!allowed || (module && module === moduleOf(file))) return undefined;
  if (!module) {
    const isAllowed = [layerOf(file), ...allowed].includes(layerOf(target));
    return isAllowed ? undefined : `${layerOf(file)} may not import ${layerOf(target)}`;
  }
  const [, usable = []] =
    Object.entries(MODULE_USERS).find(([folder]) => file.startsWith(`${folder}/`)) ?? [];
  if (usable !== 'all' && !usable.includes(module)) return `this folder may not use ${module}`;
  return target === `modules/${module}/index.ts` ? undefined : `use @/modules/${module}`;
}

type Graph = Map<string, string[]>;

function cycleFaults(graph: Graph): string[] {
  const done = new Set<string>();
  const visit = (file: string, trail: string[]): string[] => {
    if (trail.includes(file))
      return [`${[...trail.slice(trail.indexOf(file)), file].join(' -> ')}: an import cycle`];
    if (done.has(file)) return [];
    done.add(file);
    return (graph.get(file) ?? []).flatMap((next) => visit(next, [...trail, file]));
  };
  return [...graph.keys()].flatMap((file) => visit(file, []));
}

/** Whoever takes one hook from an `index.ts` loads all that it imports, so components are lazy there. */
function indexFaults(graph: Graph): string[] {
  return [...graph.keys()]
    .filter((file) => /^modules\/[^/]+\/index\.ts$/.test(file))
    .flatMap((index) => {
      const reached = new Set([index]);
      for (const file of reached)
        for (const next of graph.get(file) ?? []) if (moduleOf(next)) reached.add(next);
      const component = [...reached].find((file) => file.endsWith('.tsx'));
      return component ? `${index}: loads ${component}; export it as lazy(() => import(...))` : [];
    });
}

export function importFaults(sources: Sources): string[] {
  const faults: string[] = [];
  const graph: Graph = new Map();
  for (const file of sources.keys()) {
    const imports = importsOf(file, sources);
    const statics = imports.filter(({ kind }) => kind === 'static');
    graph.set(file, [...new Set(statics.flatMap(({ target }) => target ?? []))]);
    if (file.endsWith('/routes.ts') && statics.length > 0)
      faults.push(`${file}: loads with every page, so it may import only types`);
    if (isTest(file)) continue;
    for (const { specifier, target } of imports) {
      const fault = target && boundaryFault(file, target);
      if (fault) faults.push(`${file}: imports ${specifier}; ${fault}`);
    }
  }
  return [...faults, ...cycleFaults(graph), ...indexFaults(graph)];
}
