/** The formatters that judge a key figure: how critical it is, where it is heading, which colour it gets. */

type Criticality = 'None' | 'Negative' | 'Critical' | 'Positive';

/** Whatever the binding needs for each, such as a colour. */
export type CriticalityValues = Partial<Record<Criticality, unknown>>;

export interface CriticalitySettings {
  sImprovementDirection?: string;
  oCriticalityConfigValues?: CriticalityValues;
  /** The four thresholds, and for each the flag that says that it is bound. */
  [threshold: string]: unknown;
}

/** In the order in which bound ones follow the value. */
const THRESHOLDS = [
  ['deviationLow', 'bIsDeviationLowBinding'],
  ['deviationHigh', 'bIsDeviationHighBinding'],
  ['toleranceLow', 'bIsToleranceLowBinding'],
  ['toleranceHigh', 'bIsToleranceHighBinding'],
];

/** The sides on which each direction sets limits. */
const DIRECTIONS = [
  { words: /Minimiz(?:e|ing)$/, hasLow: false, hasHigh: true },
  { words: /Maximiz(?:e|ing)$/, hasLow: true, hasHigh: false },
  { words: /Target$/, hasLow: true, hasHigh: true },
];

const STATES_AND_COLORS = new Map([
  ['1', { state: 'Error', color: 'Error' }],
  ['Error', { state: 'Error', color: 'Error' }],
  ['2', { state: 'Warning', color: 'Critical' }],
  ['Warning', { state: 'Warning', color: 'Neutral' }],
  ['Critical', { state: 'None', color: 'Critical' }],
  ['3', { state: 'Success', color: 'Good' }],
  ['Success', { state: 'Success', color: 'Neutral' }],
  ['Good', { state: 'None', color: 'Good' }],
]);

const kpiStates = {
  /** Behind the value come the thresholds that are bound, and last the settings. */
  formatCriticality(value: unknown, ...rest: [...bound: unknown[], CriticalitySettings]): unknown {
    const settings = rest.pop() as CriticalitySettings;
    const [deviationLow, deviationHigh, toleranceLow, toleranceHigh] = THRESHOLDS.map(
      ([name, isBound]) => (settings[isBound] ? rest.shift() : settings[name]),
    );
    return kpiStates.calculateCriticality(
      value,
      settings.sImprovementDirection,
      deviationLow,
      deviationHigh,
      toleranceLow,
      toleranceHigh,
      settings.oCriticalityConfigValues,
    );
  },

  /** Positive within the tolerances, negative beyond the deviations. A limit belongs to the better side. */
  calculateCriticality(
    value: unknown,
    direction: string | undefined,
    deviationLow: unknown,
    deviationHigh: unknown,
    toleranceLow: unknown,
    toleranceHigh: unknown,
    values?: CriticalityValues,
  ): unknown {
    const sides = DIRECTIONS.find(({ words }) => words.test(direction ?? ''));
    const low = sides?.hasLow
      ? toLimits(toleranceLow, deviationLow, -Infinity)
      : [-Infinity, -Infinity];
    const high = sides?.hasHigh
      ? toLimits(toleranceHigh, deviationHigh, Infinity)
      : [Infinity, Infinity];
    const EnumMember =
      sides && low && high && value !== undefined ? judge(Number(value), low, high) : 'None';

    return kpiStates.mapCriticalityValue({ EnumMember }, values);
  },

  mapCriticalityValue(criticality?: { EnumMember?: string }, values?: CriticalityValues): unknown {
    const names = ['Negative', 'Critical', 'Positive'] as const;
    return values?.[names.find((name) => criticality?.EnumMember?.endsWith(name)) ?? 'None'];
  },

  /** A difference of 0 is the same as none, and a value or a reference of 0 has no trend. */
  calculateTrend(value: unknown, reference: unknown, down?: unknown, up?: unknown) {
    if (!value || !reference) {
      return undefined;
    }
    const difference = Number(value) - Number(reference);

    if (!up && difference >= 0) {
      return 'Up';
    }
    if (!down && difference <= 0) {
      return 'Down';
    }
    if (up && difference >= Number(up)) {
      return 'Up';
    }
    return down && difference <= Number(down) ? 'Down' : undefined;
  },

  /** A value state for the kind "state", a value colour for "color". */
  mapStateOrColor(code: unknown, kind: string): string | undefined {
    const row = STATES_AND_COLORS.get(String(code)) ?? { state: 'None', color: 'Neutral' };
    return kind === 'state' || kind === 'color' ? row[kind] : undefined;
  },
};

export default kpiStates;

/** The tolerance and the deviation of one side; nothing where it has neither. */
function toLimits(tolerance: unknown, deviation: unknown, open: number): number[] | undefined {
  const [inner, outer] = [tolerance, deviation].map((given) =>
    given || given === 0 ? Number.parseFloat(String(given)) : undefined,
  );
  return inner === undefined && outer === undefined ? undefined : [inner ?? outer!, outer ?? open];
}

function judge(value: number, low: number[], high: number[]): Criticality {
  if (value >= low[0] && value <= high[0]) {
    return 'Positive';
  }
  return value < low[1] || value > high[1] ? 'Negative' : 'Critical';
}
