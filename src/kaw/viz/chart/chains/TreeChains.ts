/*
 * Turns the title tuples into nested nodes keyed by member, in one walk over the tuples. The
 * position of a tuple also addresses its weight, colour and context, so these must be placed by
 * title alone.
 */
import type { Chain } from '../../framework/binding/ChainRegistry.ts';
import type { BindingResults, MeasureResult, TreeNodes } from '../../framework/chartmodel/types.ts';
import DataUtils from '../../framework/common/util/DataUtils.ts';
import BaseChains from './BaseChains.ts';
import type BindingPass from './BindingPass.ts';
import Placement from './Placement.ts';

/** Tree maps: in place of series a hierarchy, with a level for each field of the title. */
const TreeChains: Chain<BindingPass> = { ...BaseChains, GetBindingSeries: buildHierarchy };

/** An inner node weighs as much as the positive weights below it. */
function buildHierarchy(_pass: BindingPass, results: BindingResults): void {
  const color = results.color as unknown as MeasureResult | undefined;
  // Without a prototype, a title such as "constructor" cannot hit an inherited member.
  const roots: TreeNodes = Object.create(null);

  for (const [position, tuple] of results.title?.rowArray.entries() ?? []) {
    const weight = Placement.valueAt(results.weight?.values, [position]);
    let nodes = roots;

    for (const [level, title] of tuple.entries()) {
      const node = (nodes[String(DataUtils.getDimensionValue(title) ?? null)] ??= { title });

      if (level < tuple.length - 1) {
        // Null or negative weights add nothing here, though the last level keeps its weight as it
        // is: 5, null and -2 below one node give it 5.
        node.weight = Number(node.weight ?? 0) + Math.max(Number(weight), 0);
        nodes = node.children ??= Object.create(null);
      } else {
        node.weight = weight;
        node.color = Placement.valueAt(color?.values, [position]);
        node.context = results.context!.values.map((values) =>
          Placement.valueAt(values, [position]),
        );
      }
    }
  }
  results.series = roots;
}

export default TreeChains;
