import ts from 'typescript';
import { iconPath } from '../../src/ui/icons/plugin.ts';
import { isTest, type Sources } from './parse.ts';

/** `icon`, `emptyIcon`, `MEAL_ICONS`, `iconName`; not `iconClass`. */
const isIconName = (name: ts.Node) => /(^icon|Icon|(^|_)ICON)(s|S|Name)?$/.test(name.getText());

/** The strings that an expression can give or lists. */
function literalsOf(node: ts.Node | undefined, isListItem = false): string[] {
  if (!node) return [];
  if (ts.isStringLiteralLike(node)) return [node.text];
  if (ts.isConditionalExpression(node))
    return [...literalsOf(node.whenTrue), ...literalsOf(node.whenFalse)];
  if (ts.isBinaryExpression(node))
    return /^(\?\?|\|\||&&)$/.test(node.operatorToken.getText()) ? literalsOf(node.right) : [];
  if (ts.isArrayLiteralExpression(node) && !isListItem)
    return node.elements.flatMap((item) => literalsOf(item, true));
  if (ts.isObjectLiteralExpression(node) && !isListItem)
    return node.properties
      .filter(ts.isPropertyAssignment)
      .flatMap(({ initializer }) => literalsOf(initializer, true));
  const isWrapper =
    ts.isJsxExpression(node) ||
    ts.isAsExpression(node) ||
    ts.isSatisfiesExpression(node) ||
    ts.isParenthesizedExpression(node);
  return isWrapper ? literalsOf(node.expression, isListItem) : [];
}

/** For each function that takes an icon, that parameter's position. */
function iconParameters(nodes: ts.Node[]): Map<string, number> {
  const positions = new Map<string, number>();
  for (const node of nodes) {
    if (!ts.isParameter(node) || !isIconName(node.name)) continue;
    const owner = ts.isArrowFunction(node.parent) ? node.parent.parent : node.parent;
    if (!ts.isFunctionDeclaration(owner) && !ts.isVariableDeclaration(owner)) continue;
    positions.set(owner.name?.getText() ?? '', node.parent.parameters.indexOf(node));
  }
  return positions;
}

function iconValue(node: ts.Node, parameters: Map<string, number>): ts.Node | undefined {
  if (ts.isCallExpression(node))
    return node.arguments[parameters.get(node.expression.getText()) ?? -1];
  if (ts.isJsxAttribute(node)) {
    const isName =
      node.name.getText() === 'name' && node.parent.parent.tagName.getText() === 'Icon';
    return isName || isIconName(node.name) ? node.initializer : undefined;
  }
  const isNamed =
    ts.isPropertyAssignment(node) ||
    ts.isVariableDeclaration(node) ||
    ts.isBindingElement(node) ||
    ts.isParameter(node);
  return isNamed && isIconName(node.name) ? node.initializer : undefined;
}

/** Icon names are plain strings, because rows store them; those written in the sources are checked here. */
export function iconFaults(sources: Sources): string[] {
  return [...sources]
    .filter(([file]) => !isTest(file))
    .flatMap(([file, nodes]) => {
      const parameters = iconParameters(nodes);
      return nodes
        .flatMap((node) => literalsOf(iconValue(node, parameters)))
        .filter((name) => /^[\w-]+$/.test(name) && !iconPath(name))
        .map((name) => `${file}: there is no icon "${name}" (older names: ui/icons/names.ts)`);
    });
}
