import type { Chain } from '../../framework/binding/ChainRegistry.ts';
import type { BindingResults } from '../../framework/chartmodel/types.ts';
import assembleSeries from './assembleSeries.ts';
import BaseChains from './BaseChains.ts';
import type BindingPass from './BindingPass.ts';
import Placement from './Placement.ts';

/** Heat maps: one series with an item for every cell, also for those without a value. */
const XXChains: Chain<BindingPass> = { ...BaseChains, GetBindingSeries: buildCells };

/** Column by column, and within a column from the last second category to the first. */
function buildCells(_pass: BindingPass, results: BindingResults): void {
  const seconds = [...(results.categoryAxis2?.rowArray.entries() ?? [])].reverse();
  const isSecondOuter = results.dimensions![0] === 'categoryAxis2';

  assembleSeries(results, [], ({ createItem }) => {
    const cellAt = (...positions: number[]) =>
      createItem((values) => Placement.valueAt(values, positions));

    return (results.categoryAxis?.rowArray ?? []).flatMap((categoryAxis, first) =>
      seconds.length === 0
        ? [{ categoryAxis, ...cellAt(first) }]
        : seconds.map(([second, categoryAxis2]) => ({
            categoryAxis,
            categoryAxis2,
            ...(isSecondOuter ? cellAt(second, first) : cellAt(first, second)),
          })),
    );
  });
}

export default XXChains;
