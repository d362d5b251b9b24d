import type { DataContext } from '../../../../framework/chartmodel/types.ts';
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import QuantizeScale from '../../../scales/QuantizeScale.ts';
import type { ChartData } from '../../../views/ChartData.ts';

export interface RangeEntry {
  /** Selects the data points of the range. */
  ctx: DataContext;
  color: string;
  /** The lower bound; null for what has no value, and missing where the range is open. */
  val?: number | null;
  /** Of the first entry: its upper bound. */
  val1?: number;
}

/** The ranges of the colour measure from the highest to the lowest, then what has no value. */
function rangeEntriesOf({ color }: ChartData): RangeEntry[] {
  const scale: unknown = color?.scale;
  const measureName = color?.metaData[0]?.id;
  if (!(scale instanceof QuantizeScale) || measureName === undefined) {
    return [];
  }
  const ranges = scale.getLegendValues();
  const isOpen = (bound: number) => Math.abs(bound) === Number.MAX_VALUE;

  const entries = ranges.map(([min, openmax], index): RangeEntry => {
    const isHighest = index === ranges.length - 1;
    // the highest range includes its upper bound
    const bounds = isHighest ? { min, max: openmax } : { min, openmax };

    return {
      ctx: { measureName, [measureName]: bounds },
      color: scale.getRange()[index],
      val: isOpen(min) ? undefined : min,
      val1: isHighest && !isOpen(openmax) && openmax > min ? openmax : undefined,
    };
  });

  entries.reverse();
  if (entries.length > 0 && scale.getDomain().length > ranges.length) {
    const and = (context: DataContext) => NumberUtils.isNoValue(context[measureName]);
    entries.push({ ctx: { measureName, and }, color: scale.scale(null), val: null });
  }
  return entries;
}

export default rangeEntriesOf;
