import TimeUtil from '../../../../framework/common/util/TimeUtil.ts';
import metrics from '../../../layout/metrics.ts';
import ValueScale from '../../../scales/ValueScale.ts';
import type { Level, LevelSetting, TimeAxisContext, TimeAxisInput } from '../time/types.ts';

/** The context in which a time axis is worked out, and what every step asks of it. */

/** The finest level whose labels may stand between ticks, and the most years that one may span. */
const MIN_CATEGORY_LEVEL = 'day';
const MAX_CATEGORY_YEARS = 5;

/** Between a level up to `finer` and one from `coarser` on, a label needs these. */
const GAPS = [
  { finer: 'day', coarser: 'quarter', needed: ['day', 'month'] },
  { finer: 'minute', coarser: 'day', needed: ['minute', 'hour'] },
];

const TimeAxisCommon = {
  /** Null where an end of the domain is no time. */
  createContext(input: TimeAxisInput): TimeAxisContext | null {
    const domain = TimeAxisCommon.normalizeDomain(input.domain);
    if (!domain) {
      return null;
    }
    const config = normalizeLevelConfig(input.config);
    const context: TimeAxisContext = {
      ...input,
      start: domain[0],
      end: domain[1],
      dataBound: TimeAxisCommon.normalizeDomain(input.dataBound) ?? domain,
      levels: fillLevelGaps(TimeUtil.normalizeLevels(input.levels)),
      config,
      combinationConfig: normalizeLevelConfig(input.combinationConfig),
      weekConfig: config.get('week'),
      scale: new ValueScale(domain),
      limit: null,
      categoryLook: false,
      texts: new Map(),
    };

    TimeAxisCommon.setWidth(context, Math.max(0, input.width));
    return context;
  },

  /** The earlier time first; null unless both are times. */
  normalizeDomain(pair: readonly number[] | undefined): [number, number] | null {
    const [a, b] = pair ?? [];
    return TimeUtil.isDateValid(a) && TimeUtil.isDateValid(b)
      ? [Math.min(a, b), Math.max(a, b)]
      : null;
  },

  /** Scale and limit follow. */
  setWidth(context: TimeAxisContext, width: number, level?: Level): void {
    context.width = width;
    context.scale.setRange([0, width]);
    TimeAxisCommon.computeLimit(context, level);
  },

  /** Sets the limit for the context's window, with a margin of at least one step of the level. */
  computeLimit(context: TimeAxisContext, level?: Level): void {
    const { scale, width, window } = context;
    const step = level ? TimeAxisCommon.pixelsOf(level, context) : 0;
    const margin = Math.max(metrics.TIME_AXIS.LIMIT_MARGIN, step);

    context.limit = [
      Math.floor(scale.invert(Math.max(0, window[0] - margin))),
      Math.ceil(scale.invert(Math.min(width, window[1] + margin))),
      Math.floor(scale.invert(window[0])),
      Math.ceil(scale.invert(window[1])),
    ];
  },

  isValueVisible(value: number, { limit }: TimeAxisContext): boolean {
    return !limit || (value >= limit[2] && value <= limit[3]);
  },

  /** Ascending; a domain of one time has just that. */
  valuesOf(level: Level, context: TimeAxisContext, maxCount?: number): number[] {
    return context.start === context.end
      ? [context.start]
      : (context.catalogue.levelDict.get(level.name)?.values(level, context, maxCount) ?? []);
  },

  /** The nominal length of one step. Three months are exactly a quarter. */
  lengthOf({ name, step }: Level): number {
    return TimeUtil.getPeriod(name) * step;
  },

  /** Of one step. */
  pixelsOf(level: Level, { start, scale }: TimeAxisContext): number {
    return scale.scale(start + TimeAxisCommon.lengthOf(level));
  },

  /** The first and the last moment of the level's unit that holds the value. */
  periodOf(value: number, name: string, { utc, properties, weekConfig }: TimeAxisContext) {
    return {
      min: TimeUtil.truncate(value, name, utc, properties, weekConfig) ?? value,
      max: TimeUtil.ceil(value, name, utc, properties, weekConfig) ?? value,
    };
  },

  /** Negative where the first level is the finer one. */
  compare(a: string, b: string): number {
    return TimeUtil.levelComparator(a, b);
  },

  /** Whether its labels name periods that hold several of the data's, and so may stand between ticks. */
  isCategoryLevel({ name, step }: Level, { levels }: TimeAxisContext): boolean {
    return (
      TimeAxisCommon.compare(name, MIN_CATEGORY_LEVEL) >= 0 &&
      TimeAxisCommon.compare(name, levels[0]) > 0 &&
      !(TimeAxisCommon.compare(name, 'year') >= 0 && step > MAX_CATEGORY_YEARS)
    );
  },

  /** Whether each label stands for one group of columns, which ticks then set apart. */
  isForceCategoryForMinLevel({ name, step }: Level, context: TimeAxisContext): boolean {
    return Boolean(context.isMultiplySeriesColumn) && step === 1 && name === context.levels[0];
  },
};

function fillLevelGaps(levels: string[]): string[] {
  const { compare } = TimeAxisCommon;
  const missing = GAPS.filter(({ finer, coarser }) =>
    levels
      .slice(1)
      .some((next, index) => compare(levels[index], finer) <= 0 && compare(next, coarser) >= 0),
  );
  return TimeUtil.normalizeLevels([...levels, ...missing.flatMap(({ needed }) => needed)]);
}

function normalizeLevelConfig(config: TimeAxisInput['config']): Map<string, LevelSetting> {
  return new Map(
    Object.entries(config ?? {}).flatMap(([key, setting]) =>
      setting ? [[TimeUtil.normalizeLevelName(key) ?? key, setting]] : [],
    ),
  );
}

export default TimeAxisCommon;
