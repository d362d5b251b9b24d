import TimeUtil from '../../../../framework/common/util/TimeUtil.ts';
import metrics from '../../../layout/metrics.ts';
import TimeAxisCommon from '../sub/TimeAxisCommon.ts';
import LabelOverlaps from './LabelOverlaps.ts';
import layoutCategoryLabels from './layoutCategoryLabels.ts';
import TimeLabels from './TimeLabels.ts';
import TimeTicks from './TimeTicks.ts';
import type { Level, TicksAndLabels, TimeAxisContext } from './types.ts';

/** Looks for a level whose labels sit well between its ticks, like those of categories. */

type Status = 'GOOD' | keyof typeof REMEDIES;

interface Remedy {
  tries: ('same' | 'finer' | 'coarser')[];
  /** Whether a narrow axis keeps the first label and the last where nothing fits. */
  keepsEnds?: boolean;
}

const REMEDIES = {
  NO_TICKS: { tries: ['finer'] },
  NO_LABELS: { tries: ['finer'] },
  LABEL_TOO_SMALL: { tries: ['finer'] },
  LABEL_TOO_BIG: { tries: ['coarser'], keepsEnds: true },
  LABEL_OVERLAPPED: { tries: ['coarser'], keepsEnds: true },
  ILLEGAL_LEVEL: { tries: ['coarser', 'finer'], keepsEnds: true },
  // "Feb 15" has its place at that day, and not in the middle of the half month that begins there
  WRONG_TICK_STEP: { tries: ['same', 'coarser'] },
} satisfies Record<string, Remedy>;

const { MAX_SHARE, MIN_SHARE, MOST_SLACK, NARROW } = metrics.TIME_AXIS.CATEGORY;
/** How many levels are tried in each direction. */
const NEIGHBOURS = 2;
const { compare } = TimeAxisCommon;

const CategoryLook = {
  /** Changes the levels where others suit better. False where the axis is to stay continuous. */
  adopt(result: TicksAndLabels): boolean {
    const { labelLevel, context } = result;
    const candidates = getCategoryCandidateLevels(context);
    const checked = checkCategoryLevel(result);
    const isLegal = candidates.some(({ id }) => id === labelLevel.id);
    const status = checked === 'GOOD' && !isLegal ? 'ILLEGAL_LEVEL' : checked;

    if (status === 'GOOD') {
      tryCategoryLevel(labelLevel, candidates, result);
      return true;
    }
    const { tries, keepsEnds }: Remedy = REMEDIES[status];
    const levels = tries.flatMap((way) => getNeighbourLevels(labelLevel, candidates, way));

    if (levels.some((level) => tryCategoryLevel(level, candidates, result))) {
      return true;
    }
    if (context.width > NARROW || !keepsEnds) {
      return false;
    }
    result.labels = result.labels.filter(
      (_, index, all) => index === 0 || index === all.length - 1,
    );
    return true;
  },

  /** The labels of a level, with those of the first and the last data where they are forced. */
  labelsOf(level: Level, context: TimeAxisContext) {
    const values = context.forceToShowFirstLastData
      ? TimeLabels.valuesWithDataBounds(level, context)
      : undefined;
    return TimeLabels.getLabels(level, context, values);
  },
};

function checkCategoryLevel({ ticks, labels, tickLevel }: TicksAndLabels): Status {
  if (ticks.length < 2) {
    return 'NO_TICKS';
  }
  if (labels.length === 0) {
    return 'NO_LABELS';
  }
  if (tickLevel.step > 1) {
    return 'WRONG_TICK_STEP';
  }
  const room = ticks[1].position - ticks[0].position;

  for (const { width } of labels.map(({ layers }) => layers[0])) {
    if (width > room * MAX_SHARE) {
      return 'LABEL_TOO_BIG';
    }
    if (width < room * MIN_SHARE && width + MOST_SLACK < room) {
      return 'LABEL_TOO_SMALL';
    }
  }
  const regular = labels.filter(({ isFirstData, isLastData }) => !isFirstData && !isLastData);
  return LabelOverlaps.findOverlap(regular) ? 'LABEL_OVERLAPPED' : 'GOOD';
}

/** From the finest. */
function getCategoryCandidateLevels(context: TimeAxisContext): Level[] {
  const { start, end, levels, intervalUnit, catalogue } = context;
  const all = catalogue.levelStore.filter(({ continuousOnly }) => !continuousOnly);
  if (start === end) {
    return all;
  }
  const kept = all.filter(
    (level) =>
      (level.condition?.(context) ?? true) &&
      (intervalUnit
        ? level.name === intervalUnit
        : levels.includes(level.name) && TimeAxisCommon.isCategoryLevel(level, context)),
  );
  const added = intervalUnit ? [] : namesToAdd(kept.map(({ name }) => name));

  return all.filter((level) => kept.includes(level) || added.includes(level.name));
}

/** Months bridge a leap from days to quarters, and a very short list gets the usual levels. */
function namesToAdd(names: readonly string[]): string[] {
  const leaps = names.some((name, at) => name === 'day' && compare(names[at + 1], 'quarter') >= 0);
  const usual = names.length <= 2 ? TimeUtil.DEFAULT_LEVELS : [];

  return [...(leaps ? ['month'] : []), ...usual.filter((name) => !names.includes(name))];
}

function getNeighbourLevels(level: Level, candidates: Level[], way: Remedy['tries'][number]) {
  if (way === 'same') {
    return [level];
  }
  const next = candidates.findIndex(({ name }) => compare(name, level.name) >= 0);
  const at = Math.max(0, candidates[next]?.name === level.name ? next : next - 1);

  return way === 'coarser'
    ? candidates.slice(at, at + NEIGHBOURS)
    : candidates.slice(Math.max(0, at - NEIGHBOURS), at);
}

/** The result takes the level where its labels sit well. */
function tryCategoryLevel(labelLevel: Level, candidates: Level[], result: TicksAndLabels): boolean {
  const { context } = result;
  const base = candidates.find(({ id }) => id === labelLevel.base?.[0]);
  const tickLevel = base && (base.step === 1 || labelLevel.step === 1) ? base : labelLevel;
  // a level that is finer than the data, or whose ticks would be a blur, is not worth its labels
  if (
    compare(labelLevel.name, context.levels[0]) < 0 ||
    TimeAxisCommon.pixelsOf(tickLevel, context) < metrics.TIME_AXIS.TICK_DISTANCE
  ) {
    return false;
  }
  const labels = CategoryLook.labelsOf(labelLevel, context);
  const ticks = TimeTicks.getIndependentTicks(tickLevel, context);
  const attempt = { ...result, labelLevel, tickLevel, labels, ticks };

  layoutCategoryLabels(attempt);
  if (checkCategoryLevel(attempt) !== 'GOOD') {
    return false;
  }
  Object.assign(result, attempt);
  return true;
}

export default CategoryLook;
