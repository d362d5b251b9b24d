import metrics from '../../../layout/metrics.ts';
import TimeAxisCommon from '../sub/TimeAxisCommon.ts';
import type { Level, TimeAxisContext } from './types.ts';

const { lengthOf } = TimeAxisCommon;

/**
 * The levels that may label the axis, from the finest. Unless all densities are asked for, no level
 * that the data lacks stands between those that it has.
 */
function findCandidateLevels(context: TimeAxisContext, allDensities = false): Level[] {
  const { start, end, levels, catalogue } = context;
  if (start === end) {
    return catalogue.levelStore.filter(({ name, step }) => name === levels[0] && step === 1);
  }
  const isOfData = ({ name }: Level) => levels.includes(name);
  const fitting = suitingTheAxis(context);
  const candidates = onePerDensity(
    allDensities ? fitting : withoutForeign(fitting, context),
    isOfData,
  );

  return candidates.slice(Math.max(0, candidates.findIndex(isOfData)));
}

/** Those whose step is no longer than the domain, and long enough to be seen. */
function suitingTheAxis(context: TimeAxisContext): Level[] {
  const offered = context.catalogue.levelStore.filter(
    ({ condition }) => condition?.(context) ?? true,
  );
  const last = offered.findLastIndex((level) => lengthOf(level) <= context.end - context.start);
  const levels = [...offered.slice(0, last + 1), ...multiplesOfLargestLevel(context)];
  const first = levels.findIndex(
    (level) => TimeAxisCommon.pixelsOf(level, context) >= metrics.TIME_AXIS.TICK_DISTANCE,
  );

  return first < 0 ? [] : levels.slice(first);
}

/**
 * Ten years, fifteen, twenty and so on. Where these are less than a pixel apart, they go on in tens, hundreds or
 * thousands of them: a mistyped year must not bring more levels than the axis has pixels. The bases are worked
 * out only for the level that is chosen.
 */
function multiplesOfLargestLevel(context: TimeAxisContext): Level[] {
  const { start, end, catalogue } = context;
  const { levelStore } = catalogue;
  const largest = levelStore[levelStore.length - 1];
  const perPixel = 1 / TimeAxisCommon.pixelsOf(largest, context);
  const stride = perPixel > 1 ? 10 ** Math.ceil(Math.log10(perPixel)) : 1;
  const count = Math.floor((end - start) / lengthOf(largest) / stride);
  const multiples: Level[] = Array.from({ length: count - 1 }, (_, index) => ({
    id: String((index + 2) * stride),
    name: largest.name,
    step: (index + 2) * stride * largest.step,
    get base() {
      const { name, step } = multiples[index];
      return [...levelStore, ...multiples.slice(0, index)]
        .filter((finer) => finer.name === name && step % finer.step === 0)
        .map(({ id }) => id);
    },
  }));

  return multiples;
}

function withoutForeign(candidates: Level[], { levels, catalogue }: TimeAxisContext): Level[] {
  const own = catalogue.levelStore.filter(({ name }) => levels.includes(name)).map(lengthOf);
  const isBetween = (length: number) => length >= own[0] && length <= own[own.length - 1];
  const foreign = new Set(
    candidates
      .filter((level) => !levels.includes(level.name) && isBetween(lengthOf(level)))
      .map(({ name }) => name),
  );

  return candidates.filter(({ name }) => !foreign.has(name));
}

/** Of levels with steps of one length, the last that the data has, or else the first. */
function onePerDensity(candidates: Level[], isOfData: (level: Level) => boolean): Level[] {
  const byLength = new Map<number, Level>();

  for (const level of candidates) {
    if (isOfData(level) || !byLength.has(lengthOf(level))) {
      byLength.set(lengthOf(level), level);
    }
  }
  return [...byLength.values()];
}

export default findCandidateLevels;
