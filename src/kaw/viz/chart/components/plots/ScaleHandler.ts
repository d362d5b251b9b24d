import type BaseScale from '../../scales/BaseScale.ts';
import type { ChartData } from '../../views/ChartData.ts';
import type { AxisHandler } from './handlers/AxisHandler.ts';
import CategoryHandler, { type CategoryOptions } from './handlers/CategoryHandler.ts';
import ClampedValueHandler from './handlers/ClampedValueHandler.ts';
import TimeHandler, { type TimeOptions } from './handlers/TimeHandler.ts';
import ValueHandler, { type ValueOptions } from './handlers/ValueHandler.ts';
import WaterfallHandler from './handlers/WaterfallHandler.ts';

/** The handlers through which plots turn the values of their items into pixels. */
const ScaleHandler = {
  getCategoryScaleHandler: (id: string, options: CategoryOptions = {}) =>
    new CategoryHandler(id, options),

  /** A value beyond a fixed end of the axis lies outside the plot, where it is clipped. */
  getValueScaleHandler: (id: string, options: ValueOptions = {}) => new ValueHandler(id, options),

  getClampedValueScaleHandler: (id: string, options: ValueOptions = {}) =>
    new ClampedValueHandler(id, options),

  getWaterfallScaleHandler: (id: string, options: ValueOptions = {}) =>
    new WaterfallHandler(id, options),

  getTimeScaleHandler: (id: string, options: TimeOptions = {}) => new TimeHandler(id, options),

  /** Gives each handler the scale of its feed; one whose feed has none is left alone. */
  initAxisHandlers(
    handlers: readonly AxisHandler[],
    data: ChartData | null,
    range: number,
    count: number,
  ): void {
    for (const handler of handlers) {
      const scale = (data?.[handler.id] as { scale?: BaseScale } | undefined)?.scale;
      if (scale) {
        handler.init(scale, count, range);
      }
    }
  },
};

export default ScaleHandler;
