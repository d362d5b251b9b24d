import LinearTicks from '../../chart/scales/LinearTicks.ts';

export type Interval = [first: number, last: number];

/**
 * Gives numbers between two ends their place between two others; either pair may run either way. It is
 * a function with accessors: without an argument they read, with one they write and answer the scale.
 */
export interface ContinuousScale {
  (value: number): number;
  invert(position: number): number;

  domain(): Interval;
  domain(ends: readonly (number | Date)[]): this;
  range(): Interval;
  range(ends: readonly number[]): this;
  /** Widens the domain to round values. */
  nice(): this;
  /** Round values within the domain, ascending; about that many, and ten unless it is said. */
  ticks(count?: number): number[];
  copy(): this;

  // what util/Scaler notes about the domain that it has rounded
  tickHint?: number;
  tickNum?: number;
  distance?: number | undefined;
  perfectDomainBegin?: number;
  perfectDomainEnd?: number;
}

/** Its domain is in milliseconds since 1970, and it takes dates too. */
export interface TimeScale extends ContinuousScale {
  (value: number | Date): number;

  /** Hours, days, months or years, as util/Scaler notes it with the number of them between ticks. */
  timeUnit?: 0 | 1 | 2 | 3;
  timeUnitGap?: number;
  /** Ticks that the user has chosen; the domain is theirs then. */
  userTicks?: readonly unknown[];
}

/** How values follow each other on a scale. */
export interface Progression {
  /** From a value to a number that grows evenly along the scale, and back. */
  stepOf(value: number): number;
  valueAt(step: number): number;
  /** The domain widened to round values. */
  nice(domain: Interval): readonly number[];
  /** About that many round values within the domain, ascending. */
  ticks(domain: Interval, count: number): number[];
}

const EVEN: Progression = {
  stepOf: (value) => value,
  valueAt: (step) => step,
  nice: LinearTicks.nice,
  ticks: LinearTicks.within,
};

function continuousScale(
  progression = EVEN,
  domain: Interval = [0, 1],
  range: Interval = [0, 1],
): TimeScale {
  const steps = () => domain.map(progression.stepOf) as Interval;
  const scale = Object.assign(
    (value: number | Date) => project(progression.stepOf(Number(value)), steps(), range),
    {
      invert: (position: number) => progression.valueAt(project(position, range, steps())),

      domain(ends?: readonly (number | Date)[]) {
        if (!ends) {
          return [...domain];
        }
        domain = endsOf(ends);
        return scale;
      },

      range(ends?: readonly number[]) {
        if (!ends) {
          return [...range];
        }
        range = endsOf(ends);
        return scale;
      },

      nice() {
        domain = endsOf(progression.nice(domain));
        return scale;
      },

      ticks: (count = 10) => progression.ticks(domain, count),
      copy: () => continuousScale(progression, domain, range),
    },
  ) as TimeScale;
  return scale;
}

function endsOf(values: readonly (number | Date)[]): Interval {
  return [Number(values[0]), Number(values.at(-1))];
}

/** All values of a domain without length lie at the start. */
function project(value: number, [from, to]: Interval, [first, last]: Interval): number {
  return to === from ? first : first + ((value - from) / (to - from)) * (last - first);
}

export default continuousScale;
