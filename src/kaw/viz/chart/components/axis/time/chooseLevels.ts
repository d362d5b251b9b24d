import TimeUtil from '../../../../framework/common/util/TimeUtil.ts';
import TimeAxisCommon from '../sub/TimeAxisCommon.ts';
import findCandidateLevels from './findCandidateLevels.ts';
import LabelOverlaps from './LabelOverlaps.ts';
import TimeLabels from './TimeLabels.ts';
import type { Level, LevelChoice, TimeAxisContext } from './types.ts';

/** A level is tried on this many stretches of the domain, with this many labels each. */
const TEST_WINDOWS = 3;
const TEST_LABELS = 4;

/** The finest level whose labels keep apart, and the level of its ticks. Null where no level suits. */
function chooseLevels(context: TimeAxisContext): LevelChoice | null {
  const choice = chooseAmong(findCandidateLevels(context), context);
  if (choice && choice.labels.length > 1 && !overlaps(choice)) {
    return choice;
  }
  const second = chooseAmong(findCandidateLevels(context, true), context);
  return second && withCoarserUnits(withEndLabels(second, context), context);
}

/** Where none fits, the last. */
function chooseAmong(candidates: readonly Level[], context: TimeAxisContext): LevelChoice | null {
  for (const [index, labelLevel] of candidates.entries()) {
    const isLast = index === candidates.length - 1;
    const isCategory = TimeAxisCommon.isCategoryLevel(labelLevel, context);

    if (
      isLast ||
      (!(labelLevel.continuousOnly && isCategory) && fitsWindows(labelLevel, context))
    ) {
      const labels = TimeLabels.of(labelLevel, context);

      if (isLast || !LabelOverlaps.findOverlap(labels)) {
        const finer = candidates.slice(0, index).filter(({ step }) => !isCategory || step === 1);
        const bases = labelLevel.base?.map((id) => finer.find((level) => level.id === id));
        return { labelLevel, tickLevel: bases?.find(Boolean) ?? labelLevel, labels };
      }
    }
  }
  return null;
}

/** Whether the labels keep apart wherever the axis may be scrolled to, as far as samples tell. */
function fitsWindows(level: Level, context: TimeAxisContext): boolean {
  const { start, end, findLevelMemory, catalogue } = context;
  if ((findLevelMemory.get(level.id) ?? Number.POSITIVE_INFINITY) <= end - start) {
    return true;
  }
  const stride =
    (catalogue.levelDict.get(level.name)?.window ?? 1) * TimeUtil.getPeriod(level.name);

  for (let window = 0; window < TEST_WINDOWS && start + window * stride < end; window++) {
    const sample = { ...context, start: start + window * stride, limit: null };
    const values = TimeAxisCommon.valuesOf(level, sample, TEST_LABELS);

    if (LabelOverlaps.findOverlap(TimeLabels.getLabels(level, sample, values))) {
      return false;
    }
  }
  findLevelMemory.set(level.id, end - start);
  return true;
}

/** In the place of too many labels or too few, one at the first tick and one at the last. */
function withEndLabels(choice: LevelChoice, context: TimeAxisContext): LevelChoice {
  const { labels, labelLevel, tickLevel } = choice;
  if ((labels.length > 1 && !overlaps(choice)) || tickLevel.step >= labelLevel.step) {
    return choice;
  }
  const values = TimeAxisCommon.valuesOf(tickLevel, context);
  if (values.length < 2) {
    return choice;
  }
  const ends = [values[0], values[values.length - 1]];
  const atEnds = { ...choice, labels: TimeLabels.of(labelLevel, context, ends) };

  return labels.length > 1 || !overlaps(atEnds) ? atEnds : choice;
}

/** While labels overlap, the single units that are no finer have their turn. */
function withCoarserUnits(first: LevelChoice, context: TimeAxisContext): LevelChoice {
  const least = TimeAxisCommon.lengthOf(first.labelLevel);
  let choice = first;

  for (const level of context.catalogue.levelStore) {
    if (level.step === 1 && TimeAxisCommon.lengthOf(level) >= least && overlaps(choice)) {
      const labels = TimeLabels.of(level, context);
      choice = labels.length > 0 ? { labelLevel: level, tickLevel: level, labels } : choice;
    }
  }
  return choice;
}

function overlaps({ labels }: LevelChoice): boolean {
  return LabelOverlaps.findOverlap(labels) > 0;
}

export default chooseLevels;
