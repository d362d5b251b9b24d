import chooseLevels from '../time/chooseLevels.ts';
import FixedInterval from '../time/FixedInterval.ts';
import LabelOverlaps from '../time/LabelOverlaps.ts';
import TimeLabels from '../time/TimeLabels.ts';
import TimeTicks from '../time/TimeTicks.ts';
import type { LevelChoice, TicksAndLabels, TimeAxisContext } from '../time/types.ts';
import TimeAxisBodyTransformer from './TimeAxisBodyTransformer.ts';
import TimeAxisCommon from './TimeAxisCommon.ts';

/** Decides which levels label and tick a time axis, and where its labels and ticks stand. */
const TimeAxisBodyHelper = {
  /** Null where no level suits the axis. A fixed interval may widen the context. */
  getTicksAndLabels(context: TimeAxisContext): TicksAndLabels | null {
    const choice = choose(context);
    return choice && complete(choice, context, true);
  },

  /** The same levels in another window of the axis. */
  updateTicksAndLabels(
    { labelLevel, tickLevel, context }: TicksAndLabels,
    window: TimeAxisContext['window'],
  ): TicksAndLabels {
    context.window = window;
    TimeAxisCommon.computeLimit(context, labelLevel);

    const values = context.showFirstLastDataOnly ? endsOfData(context) : undefined;
    const labels = TimeLabels.of(labelLevel, context, values);
    return complete({ labelLevel, tickLevel, labels }, context, false);
  },

  /** The width of the content: that of the context, or more where a fixed interval needs it. */
  getContentWidth(context: TimeAxisContext): number {
    const fixed = !context.showFirstLastDataOnly && FixedInterval.levelOf(context);
    if (fixed) {
      FixedInterval.choose(fixed, context);
    }
    return context.width;
  },
};

function choose(context: TimeAxisContext): LevelChoice | null {
  if (context.showFirstLastDataOnly) {
    const level = { id: 'finest', name: context.levels[0], step: 1 };
    const labels = TimeLabels.of(level, context, endsOfData(context));
    return { labelLevel: level, tickLevel: level, labels };
  }
  const fixed = FixedInterval.levelOf(context);
  return fixed ? FixedInterval.choose(fixed, context) : chooseLevels(context);
}

function complete(
  choice: LevelChoice,
  context: TimeAxisContext,
  isInitial: boolean,
): TicksAndLabels {
  const result: TicksAndLabels = { ...choice, context, ticks: [], displayMode: 'CONTINUOUS' };

  if (context.showFirstLastDataOnly) {
    result.ticks = endsOfData(context).map((value) => TimeTicks.at(value, context));
  } else {
    result.ticks = TimeTicks.buildTicks(choice, context);
    TimeAxisBodyTransformer.categoryWrapper(result, isInitial);
    TimeAxisBodyTransformer.firstLastDataWrapper(result);
    TimeAxisBodyTransformer.timeColumnWrapper(result);
  }
  TimeLabels.refreshLeadingLabels(result.labels, result.labelLevel, context);
  LabelOverlaps.preventAnyOverlapping(result);
  return result;
}

/** Those that lie on the axis, which fixed ends may have made shorter than the data. */
function endsOfData({ dataBound, start, end }: TimeAxisContext): number[] {
  return [...new Set([Math.max(dataBound[0], start), Math.min(dataBound[1], end)])].filter(
    (value) => value >= start && value <= end,
  );
}

export default TimeAxisBodyHelper;
