import timeSteps from './timeSteps.ts';
import ValueDomains from './ValueDomains.ts';
import type { ValueScale } from './ValueScale.ts';

/**
 * Widens the free ends of a domain of times to whole hours, days, months or years, so that evenly
 * spaced ticks lie whole units apart. The scale learns the unit, the gap and the number of ticks.
 */
function perfectTimeTicks(scale: ValueScale, [min, max]: readonly number[]): void {
  const rough = ValueDomains.getRoughTickNum(scale);
  const { start, end, unit, intervals, gap } = timeSteps([min, max], rough - 1);
  const [isMinFixed, isMaxFixed] = scale.getDomainFixed();

  scale.setDomain([isMinFixed ? min : start, isMaxFixed ? max : end]);
  scale.tickNum = Math.min(intervals + 1, rough);
  scale.timeUnitGap = gap;
  scale.timeUnit = unit;
}

export default perfectTimeTicks;
