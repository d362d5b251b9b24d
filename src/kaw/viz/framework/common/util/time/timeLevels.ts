import Constants from '../Constants.ts';

/** The levels of time, from the second to the year: their names, order and lengths. */

/** A level counts milliseconds, calendar days or calendar months. */
export interface TimeUnit {
  kind: 'fixed' | 'days' | 'months';
  size: number;
}

/** Whoever knows a set of levels, and the order number of each. */
export interface LevelContext {
  levelList: Readonly<Record<string, number>>;
}

const { FISCAL } = Constants;
const DAY = 86_400_000;

const UNITS = new Map<unknown, TimeUnit>([
  ['second', { kind: 'fixed', size: 1000 }],
  ['minute', { kind: 'fixed', size: 60_000 }],
  ['hour', { kind: 'fixed', size: 3_600_000 }],
  ['day', { kind: 'days', size: 1 }],
  ['week', { kind: 'days', size: 7 }],
  ['month', { kind: 'months', size: 1 }],
  ['quarter', { kind: 'months', size: 3 }],
  ['halfyear', { kind: 'months', size: 6 }],
  ['year', { kind: 'months', size: 12 }],
]);

const NOMINAL_LENGTHS = { fixed: 1, days: DAY, months: (365 * DAY) / 12 };

const DEFAULT_CONTEXT: LevelContext = {
  levelList: Object.fromEntries(
    [...UNITS.keys(), FISCAL.PERIOD, FISCAL.YEAR].map((level, order) => [level, order]),
  ),
};

const DEFAULT_LEVELS: readonly string[] = Object.freeze(['day', 'month', 'year']);

const timeLevels = {
  DEFAULT_LEVELS,

  /** The unit of a calendar level, named in its canonical form. */
  unitOf(level: unknown): TimeUnit | undefined {
    return UNITS.get(level);
  },

  /**
   * The length of a unit in milliseconds; months are twelfths of a common year. A fiscal level has
   * its length in periods, an unknown one none (NaN).
   */
  getPeriod(level: string | null | undefined): number {
    const name = timeLevels.normalizeLevelName(level);
    const unit = UNITS.get(name);
    if (unit) {
      return unit.size * NOMINAL_LENGTHS[unit.kind];
    }
    return name === FISCAL.PERIOD ? 1 : name === FISCAL.YEAR ? 12 : Number.NaN;
  },

  /** The name in lower case, and "day" for "date". Whether it names a level is the caller's test. */
  normalizeLevelName(name: unknown): string | undefined {
    if (typeof name !== 'string') {
      return undefined;
    }
    const lowerCase = name.toLowerCase();
    return lowerCase === 'date' ? 'day' : lowerCase;
  },

  /** The known levels among the given ones, finest first and each once; else the default levels. */
  normalizeLevels(levels?: unknown, context?: LevelContext | null): string[] {
    const owner = context ?? DEFAULT_CONTEXT;
    const known = [...new Set([levels].flat().map(timeLevels.normalizeLevelName))].filter(
      (name): name is string => name !== undefined && Object.hasOwn(owner.levelList, name),
    );
    return known.length > 0
      ? known.sort(timeLevels.levelComparator.bind(owner))
      : [...DEFAULT_LEVELS];
  },

  /** Negative when the first level is the finer one, in the context that it is applied with. */
  levelComparator(this: unknown, a: string, b: string): number {
    const order =
      (this as Partial<LevelContext> | undefined)?.levelList ?? DEFAULT_CONTEXT.levelList;
    return order[a] - order[b];
  },
};

export default timeLevels;
