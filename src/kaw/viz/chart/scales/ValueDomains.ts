/** The rules that widen the domains of value axes to round ticks. */
import NumberUtils from '../../framework/common/util/NumberUtils.ts';
import LinearTicks from './LinearTicks.ts';
import { ValueScale } from './ValueScale.ts';

const pixelsPerTick = 100;
/** An axis that is no longer has room for one tick only. */
const shortestAxis = 10;

const ValueDomains = {
  /** How many ticks suit the length of the scale's range; that becomes its tick hint. */
  getRoughTickNum(scale: ValueScale): number {
    const [start, end] = LinearTicks.extentOf(scale.getRange());
    const rough = end - start > shortestAxis ? 1 + Math.round((end - start) / pixelsPerTick) : 1;
    const count = scale.getAllowDecimals() ? rough : wholeTickCount(scale, rough);
    scale.setTickHint(count);
    return count;
  },

  /** Widens the domain until both ends are ticks, and answers the number of steps between them. */
  perfect(scale: ValueScale, tickCount?: number): number {
    const round = LinearTicks.rounderOf(scale.nice().getDomain());
    const domain = scale.getDomain().map(round);
    scale.setDomain(domain);
    const ticks = scale.ticks(tickCount || ValueDomains.getRoughTickNum(scale)).map(round);

    let [low, high] = LinearTicks.extentOf(domain);
    const [first, last] = [ticks[0], ticks[ticks.length - 1]];
    const step = ticks.length > 1 ? ticks[1] - first : Math.max(first - low, high - first);
    let total = Math.max(ticks.length, 1);
    if (first > low) {
      low = round(first - step);
      total++;
    }
    if (last < high) {
      high = round(last + step);
      total++;
    }

    const widened = domain[0] < domain[1] ? [low, high] : [high, low];
    scale.tickNum = total;
    scale.distance = ticks.length > 0 ? round(step) : undefined;
    scale
      .setDomain(widened)
      .setAutoDomain(widened)
      .setTickHint(total - 1);
    return total - 1;
  },

  /** As `perfect`, but a fixed end stays where it is. Answers the tick hint. */
  nice(scale: ValueScale, tickCount?: number): number {
    if (!scale.isFixed()) {
      return ValueDomains.perfect(scale, tickCount);
    }
    const [isMinFixed, isMaxFixed] = scale.getDomainFixed();
    if (isMinFixed !== isMaxFixed) {
      const [min, max] = scale.getDomain();
      const free = new ValueScale([min, max], scale.getRange());
      ValueDomains.perfect(free);
      scale.setDomain(isMinFixed ? [min, free.getDomain()[1]] : [free.getDomain()[0], max]);
    }
    return ValueDomains.getRoughTickNum(scale);
  },

  /**
   * Gives two perfected scales the same number of ticks on each side of zero, so that their zero
   * lines meet. Scales that run in opposite directions or do not reach zero are left alone.
   */
  sync(a: ValueScale, b: ValueScale): void {
    const sides = [a, b].map(sidesOf);
    const [ofA, ofB] = sides;
    if (!ofA || !ofB || ofA.isAscending !== ofB.isAscending) {
      return;
    }

    const above = Math.max(ofA.above, ofB.above);
    const below = Math.max(ofA.below, ofB.below);
    for (const side of [ofA, ofB]) {
      const { scale, step, round } = side;
      const [low, high] = LinearTicks.extentOf(scale.getDomain());
      const [more, fewer] = [above - side.above, below - side.below];
      const widened = [round(low - fewer * step), round(high + more * step)];
      scale.tickNum = side.tickNum + more + fewer;
      scale
        .setDomain(side.isAscending ? widened : widened.reverse())
        .setTickHint(scale.tickNum - 1);
    }
  },
};

/** Few enough ticks for each to be a whole number, and at least two. */
function wholeTickCount(scale: ValueScale, rough: number): number {
  const ticks = scale.ticks(rough);
  if (ticks.length < 2) {
    return Math.max(rough, 2);
  }
  const step = NumberUtils.preciseSimple(ticks[1] - ticks[0]);
  if (Number.isInteger(step) && step > 0) {
    return rough;
  }
  const [min, max] = scale.getDomain();
  const count = Math.floor(ticks.length * step);
  return count >= 2 ? count : Math.max(Math.ceil(max - min), 2);
}

/** How the ticks of a scale lie around zero; nothing when they do not reach it. */
function sidesOf(scale: ValueScale) {
  const { tickNum = 0 } = scale;
  const domain = scale.getDomain();
  const [low, high] = LinearTicks.extentOf(domain);
  if (low > 0 || high < 0 || tickNum < 2) {
    return undefined;
  }
  const round = LinearTicks.rounderOf(domain);
  const step = round((high - low) / (tickNum - 1));
  const ticks = Array.from({ length: tickNum }, (_, index) => round(low + index * step));
  const above = ticks.filter((tick) => tick > 0).length;
  const below = ticks.filter((tick) => tick < 0).length;
  return { scale, tickNum, step, round, above, below, isAscending: domain[0] === low };
}

export default ValueDomains;
