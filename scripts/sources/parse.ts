/*
 * Parses source texts held in memory into flat lists of syntax nodes, parents before children, so
 * that a check can filter nodes without walking a tree itself.
 */
import ts from 'typescript';

/** Every node of each file, by the file's path below `src/`. */
export type Sources = Map<string, ts.Node[]>;

export function parseSources(files: Record<string, string>): Sources {
  return new Map(
    Object.entries(files).map(([file, code]) => {
      const nodes: ts.Node[] = [];
      const visit = (node: ts.Node) => {
        nodes.push(node);
        ts.forEachChild(node, visit);
      };
      // The last argument gives each node its `parent`, so a check can also look upwards.
      visit(ts.createSourceFile(file, code, ts.ScriptTarget.Latest, true));
      return [file, nodes];
    }),
  );
}

export const isTest = (file: string) => /\.test\.tsx?$|\/(tests|testing)\/|\/soak\./.test(file);
