import CategoryLook from '../time/CategoryLook.ts';
import LabelOverlaps from '../time/LabelOverlaps.ts';
import layoutCategoryLabels from '../time/layoutCategoryLabels.ts';
import TimeLabels from '../time/TimeLabels.ts';
import TimeTicks from '../time/TimeTicks.ts';
import type { TicksAndLabels, TimeLabel } from '../time/types.ts';
import TimeAxisCommon from './TimeAxisCommon.ts';

/** The passes that reshape the ticks and labels of the chosen levels, in place and in this order. */
const TimeAxisBodyTransformer = {
  /** Puts labels of coarse periods between their ticks. Whether to do so is decided once, not at each scroll. */
  categoryWrapper(result: TicksAndLabels, isInitial: boolean): void {
    const { context } = result;

    if (isInitial && TimeAxisCommon.isCategoryLevel(result.labelLevel, context)) {
      // while levels are tried, their values begin with the period in which the window begins
      context.categoryLook = true;
      context.categoryLook = CategoryLook.adopt(result);
    } else if (context.categoryLook) {
      result.labels = CategoryLook.labelsOf(result.labelLevel, context);
    }
    if (context.categoryLook) {
      layoutCategoryLabels(result);
      settleFirstLastLabels(result, (labels) => {
        result.labels = labels;
        layoutCategoryLabels(result);
      });
    }
  },

  /** On a continuous axis, adds the labels and ticks of the first and the last data where they are forced. */
  firstLastDataWrapper(result: TicksAndLabels): void {
    const { context, labelLevel, displayMode } = result;
    const layOut = (labels: TimeLabel[]) => {
      result.labels = TimeLabels.layoutLabels(labels, context);
    };

    if (
      context.forceToShowFirstLastData &&
      displayMode === 'CONTINUOUS' &&
      !TimeAxisCommon.isForceCategoryForMinLevel(labelLevel, context)
    ) {
      layOut(CategoryLook.labelsOf(labelLevel, context));
      settleFirstLastLabels(result, layOut);
      result.ticks = TimeTicks.buildTicks(result, context, true);
    }
  },

  /** Under columns, ticks stand between the columns or at the labelled ones, or are left out. */
  timeColumnWrapper(result: TicksAndLabels): void {
    const { context, labelLevel, tickLevel, ticks, displayMode } = result;
    if (!context.isColumnLike || ticks.length === 0) {
      return;
    }
    const isForced = TimeAxisCommon.isForceCategoryForMinLevel(labelLevel, context);
    const isCoarser = TimeAxisCommon.compare(labelLevel.name, context.levels[0]) > 0;

    if (isForced || (isCoarser && displayMode === 'CATEGORY')) {
      result.ticks = TimeTicks.betweenColumns(ticks, labelLevel, context);
      layoutCategoryLabels(result);
    } else if (!isCoarser && labelLevel.step > 1 && displayMode === 'CONTINUOUS') {
      result.ticks = ticks
        .filter(({ major }) => major || tickLevel.step === labelLevel.step)
        .map((tick) => ({ ...tick, major: true }));
    } else if (!isCoarser && !context.isKeepMinimalLevelContinuousTicks) {
      result.originalTicks = ticks;
      result.ticks = [];
    }
  },
};

/** Removes the labels that crowd those of the first and the last data; the others may then read otherwise. */
function settleFirstLastLabels(
  result: TicksAndLabels,
  layOut: (labels: TimeLabel[]) => void,
): void {
  let kept = LabelOverlaps.withoutCrowding(result.labels);

  while (kept.length < result.labels.length) {
    const values = kept.map(({ value }) => value);
    layOut(TimeLabels.getLabels(result.labelLevel, result.context, values));
    kept = LabelOverlaps.withoutCrowding(result.labels);
  }
}

export default TimeAxisBodyTransformer;
