import type { ScaleRequest } from './AxisHandler.ts';
import ValueHandler from './ValueHandler.ts';

/** Stretches a step of a waterfall from the level before it to the level after it, which its item holds. */
export class WaterfallHandler extends ValueHandler {
  protected override _segmentOf(_value: number, { rawData }: ScaleRequest): number[] {
    return [Number(rawData?.base), Number(rawData?.total)];
  }
}

export default WaterfallHandler;
