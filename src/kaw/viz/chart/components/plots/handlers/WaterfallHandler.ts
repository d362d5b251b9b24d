import type ValueScale from '../../../scales/ValueScale.ts';
import type { ScaleRequest } from './AxisHandler.ts';
import ValueHandler from './ValueHandler.ts';

/** A change, with the running totals before and after it. */
export interface WaterfallStep {
  value: number;
  base: number;
  total: number;
}

/** Stretches a step of a waterfall from the total before it to the total after it. */
export class WaterfallHandler extends ValueHandler {
  protected override _sharesOf(
    scale: ValueScale,
    { value, base, total }: WaterfallStep,
    { index, seriesIndex, dataHandler }: ScaleRequest,
  ): number[] {
    return [
      scale.scale(dataHandler?.getBase(index, base, seriesIndex) ?? base),
      scale.scale(dataHandler?.add(index, value, seriesIndex) ?? total),
    ];
  }
}

export default WaterfallHandler;
