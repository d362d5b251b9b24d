/*
 * Turns the start and end of a plot's window into a zoom ratio and an offset for x and y. Each
 * direction has a feed whose scale gives the domain; endOf reads the bounds for that feed, and
 * visibleRangeTransform fits them to the domain. A direction without a domain or without either
 * bound is left out, which differs from a ratio of 1.
 */
import Constants from '../../../../framework/common/util/Constants.ts';
import TimeUtil from '../../../../framework/common/util/TimeUtil.ts';
import TypeUtils from '../../../../framework/common/util/TypeUtils.ts';
import startEndConvertor from '../../util/startEndConvertor.ts';
import ZoomUtil, { type TimeBound } from '../../util/ZoomUtil.ts';
import type ScatterPlot from '../ScatterPlot.ts';
import ScatterFeeds, { type ScatterFeed } from './ScatterFeeds.ts';

/** The zoom of one direction, and the share of its domain before the window as a negative number. */
export interface VisibleSpan {
  ratio: number;
  delta: number;
}

export type VisibleRange = Partial<Record<'x' | 'y', VisibleSpan>>;

type Bound = string | Partial<Record<ScatterFeed, TimeBound | null>> | undefined;

const { FIRST_DATAPOINT, LAST_DATAPOINT } = Constants.PLOTAREA;

/** What the plot's window asks for, in the directions that it names. Without interaction, nothing. */
function visibleRangeOf(plot: ScatterPlot): VisibleRange {
  const properties = plot._properties;
  const range: VisibleRange = {};
  if (properties.origin.get('interaction.noninteractiveMode')) {
    return range;
  }
  const { start, end } = startEndConvertor(
    properties.get<Bound>('window.start'),
    properties.get<Bound>('window.end'),
  );

  for (const direction of ['x', 'y'] as const) {
    const feed = plot._feeds[direction];
    const domain = ScatterFeeds.scaleOf(plot._data, feed)?.getDomain();
    const [from, to] = domain ? [start, end].map((bound) => endOf(bound, feed, domain)) : [];

    // One bound is enough; the other is then taken from that end of the domain.
    if (domain && TypeUtils.isExist(from ?? to)) {
      range[direction] = visibleRangeTransform(domain, from ?? domain[0], to ?? domain[1]);
    }
  }
  return range;
}

function endOf(bound: Bound, feed: ScatterFeed, [low, high]: number[]): number | null {
  // These two names work for either feed, as they stand for the ends of its domain.
  if (bound === FIRST_DATAPOINT || bound === LAST_DATAPOINT) {
    return bound === FIRST_DATAPOINT ? low : high;
  }
  const value = typeof bound === 'object' ? bound[feed] : null;
  if (feed === 'timeAxis') {
    return ZoomUtil.toTime(TimeUtil.timeGiven(value));
  }
  return TypeUtils.isNumeric(value) ? Number(value) : null;
}

function visibleRangeTransform([low, high]: number[], start: number, end: number): VisibleSpan {
  // Bounds beyond the domain are pulled back to it. For a domain from 0 to 100, a window from 20
  // to 70 gives a ratio of 100 / 50 = 2 and a delta of -20 / 100 = -0.2.
  const [from, to] = [Math.max(start, low), Math.min(end, high)];
  // An empty or reversed window shows the whole domain. The test also keeps both divisors above
  // zero, since the window lies within the domain.
  return from < to
    ? { ratio: (high - low) / (to - from), delta: (low - from) / (high - low) }
    : { ratio: 1, delta: 0 };
}

export default visibleRangeOf;
