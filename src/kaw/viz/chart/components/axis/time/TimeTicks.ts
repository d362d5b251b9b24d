import TimeUtil from '../../../../framework/common/util/TimeUtil.ts';
import TimeAxisCommon from '../sub/TimeAxisCommon.ts';
import TimeLabels from './TimeLabels.ts';
import type { Level, LevelChoice, Tick, TimeAxisContext } from './types.ts';

/** The ticks of a time axis, in ascending order. */
const TimeTicks = {
  /** Where ticks are finer than the labels, those of the labels are major. */
  buildTicks(choice: LevelChoice, context: TimeAxisContext, withDataBounds = false): Tick[] {
    const hasMajor = choice.tickLevel.step !== choice.labelLevel.step;
    const labelled = new Set(choice.labels.map(({ value }) => value));
    let values = TimeAxisCommon.valuesOf(choice.tickLevel, context);

    if (withDataBounds) {
      values = insertDataBounds(values, labelled, context).filter(
        (value) => hasMajor || labelled.has(value),
      );
    }
    return values.map((value) => TimeTicks.at(value, context, hasMajor && labelled.has(value)));
  },

  getIndependentTicks(level: Level, context: TimeAxisContext): Tick[] {
    return TimeAxisCommon.valuesOf(level, context).map((value) => TimeTicks.at(value, context));
  },

  /**
   * Columns are centred on their times, so the border of a period lies half a column before its start.
   * A further tick closes the last period.
   */
  betweenColumns(ticks: readonly Tick[], { name }: Level, context: TimeAxisContext): Tick[] {
    const last = ticks[ticks.length - 1].value;
    const isVisible = (value: number) => TimeAxisCommon.isValueVisible(value, context);
    const borderBefore = borderRule(name, context);
    const next = TimeUtil.nextDateByLevel(last, name, context.utc, context.properties);
    const values = ticks.map(({ value }) => borderBefore(value));

    values.push(!isVisible(next) && isVisible(context.end) ? context.end : borderBefore(next));
    return [...new Set(values)].map((value) => TimeTicks.at(value, context));
  },

  at(value: number, { scale }: TimeAxisContext, major = false): Tick {
    return { value, position: scale.scale(value), major };
  },
};

/** A bound that is put in takes the place of the nearest tick, unless that has a label. */
function insertDataBounds(values: number[], labelled: Set<number>, context: TimeAxisContext) {
  const result = new Set(values);

  for (const bound of TimeLabels.dataBoundsInSight(context).filter((at) => !result.has(at))) {
    const [nearest] = values.toSorted((a, b) => Math.abs(a - bound) - Math.abs(b - bound));
    if (!labelled.has(nearest)) {
      result.delete(nearest);
    }
    result.add(bound);
  }
  return [...result].sort((a, b) => a - b);
}

/** Weeks do not divide months; under years the border lies between the last week and the first. */
function borderRule(labelLevel: string, context: TimeAxisContext): (start: number) => number {
  const { levels, utc, weekConfig } = context;

  if (levels[0] !== 'week' || labelLevel === 'week') {
    return (start) => start - TimeUtil.getPeriod(levels[0]) / 2;
  }
  if (labelLevel !== 'year') {
    return (start) => start;
  }
  return (start) => {
    const year = TimeUtil.getFullYear(start, utc);
    const lastWeek = TimeUtil.getWeekNumInYear(year - 1, weekConfig);
    const startOf = (ofYear: number, week: number) =>
      TimeUtil.getDateByWeek(ofYear, week, utc, weekConfig).getTime();

    return (startOf(year - 1, lastWeek) + startOf(year, 1)) / 2;
  };
}

export default TimeTicks;
