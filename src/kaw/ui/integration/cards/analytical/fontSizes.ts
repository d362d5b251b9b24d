/** Font sizes of a manifest in pixels, by which charts are laid out, whatever unit their author has taken. */
import isPlainObject from '../../../../base/util/isPlainObject.ts';
import cardLog from '../../util/cardLog.ts';

/** The pixels in one of each unit. The text around a chart has 16. */
const PIXELS = new Map([
  ['', 1],
  ['px', 1],
  ['pt', 4 / 3],
  ['em', 16],
  ['rem', 16],
  ['%', 0.16],
]);

const fontSizes = {
  /** A copy of the tree. What is no size leaves the chart its own. */
  toPixels<Tree>(tree: Tree): Tree {
    if (Array.isArray(tree)) {
      return tree.map(fontSizes.toPixels) as Tree;
    }
    if (!isPlainObject(tree)) {
      return tree;
    }
    const members = Object.entries(tree).map(([name, value]) => [
      name,
      name === 'fontSize' ? readSize(value) : fontSizes.toPixels(value),
    ]);
    return Object.fromEntries(members.filter(([, value]) => value !== undefined));
  },
};

export default fontSizes;

function readSize(value: unknown): string | undefined {
  if (value === null || value === undefined) {
    return undefined;
  }
  const [, count, unit = ''] = /^\s*(\d*\.?\d+)\s*([a-z%]*)\s*$/i.exec(String(value)) ?? [];
  const pixels = Number(count) * (PIXELS.get(unit.toLowerCase()) ?? Number.NaN);

  if (Number.isNaN(pixels)) {
    cardLog.warning(`A chart takes no font size of ${JSON.stringify(value)}. Write it as "12px".`);
    return undefined;
  }
  return `${pixels}px`;
}
