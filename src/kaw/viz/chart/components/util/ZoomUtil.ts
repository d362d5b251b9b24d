import isPlainObject from '../../../../base/util/isPlainObject.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import TimeUtil from '../../../framework/common/util/TimeUtil.ts';
import TypeUtils from '../../../framework/common/util/TypeUtils.ts';
import type PropertyManager from '../../../framework/property/PropertyManager.ts';
import startEndConvertor from './startEndConvertor.ts';

/** Reads and checks the window: the part of the data that a plot shows at first. */

export type TimeBound = Date | number | string;
/** An index, a time, or the members of a category by field id. */
export type WindowBound = TimeBound | Record<string, unknown> | undefined;

const { FIRST_DATAPOINT, LAST_DATAPOINT } = Constants.PLOTAREA;

const ZoomUtil = {
  /** The keywords stand for the ends of the domain. A chart that is not interactive has no window. */
  getZoomRange(
    properties: PropertyManager,
    domain: readonly number[],
    forCategory = false,
  ): [start: WindowBound, end: WindowBound] {
    if (properties.get('interaction.noninteractiveMode')) {
      return [undefined, undefined];
    }
    const { start, end } = startEndConvertor(
      properties.get<WindowBound>('plotArea.window.start'),
      properties.get<WindowBound>('plotArea.window.end'),
    );
    const resolve = (bound: WindowBound): WindowBound => {
      if (bound === FIRST_DATAPOINT || bound === LAST_DATAPOINT) {
        return domain[bound === FIRST_DATAPOINT ? 0 : 1];
      }
      if (forCategory) {
        return (bound as { categoryAxis?: WindowBound })?.categoryAxis;
      }
      return typeof bound === 'string' || typeof bound === 'number'
        ? TimeUtil.timeGiven(bound, properties.get('general.showAsUTC'))
        : bound;
    };
    return [resolve(start), resolve(end)];
  },

  /** Whether the times span some of the domain; a missing one counts as the domain's end. */
  isZoomRangeValid(start: WindowBound | null, end: WindowBound | null, domain: readonly number[]) {
    const times = [start, end].map(ZoomUtil.toTime);
    const [from, to] = times.map((time, side) => time ?? domain[side]);

    return times.some(TypeUtils.isExist) && from <= domain[1] && to >= domain[0] && from < to;
  },

  /** Whether exactly one end is given. */
  isRangeIncomplete(range: readonly unknown[] | null | undefined): boolean {
    return TypeUtils.isExist(range?.[0]) !== TypeUtils.isExist(range?.[1]);
  },

  /** Milliseconds; null for what is no time. */
  toTime(bound: WindowBound | null): number | null {
    if (!TypeUtils.isExist(bound) || isPlainObject(bound)) {
      return null;
    }
    const time = TimeUtil.toTime(bound);
    return Number.isNaN(time) ? null : time;
  },
};

export default ZoomUtil;
