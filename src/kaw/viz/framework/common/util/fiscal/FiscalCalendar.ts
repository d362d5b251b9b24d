import fiscalSettings, { type FiscalSettings } from './fiscalSettings.ts';

const BASE_YEAR = 1970;
const DEFAULT_PERIODS = 12;

/**
 * Fiscal years, each with its own number of periods, laid end to end. A quantity counts periods:
 * 0 is the first period of the base year.
 */
export class FiscalCalendar {
  private readonly regular: number;
  private readonly deviations = new Map<number, number>();

  constructor(settings: FiscalSettings) {
    const { periodNumbers } = fiscalSettings.normalize(settings);
    this.regular = readCount(periodNumbers?.default) ?? DEFAULT_PERIODS;
    for (const [year, count] of Object.entries(periodNumbers ?? {})) {
      if (/^\d+$/.test(year)) {
        this.deviations.set(Number(year), readCount(count) ?? this.regular);
      }
    }
  }

  periodsIn(year: number): number {
    return this.deviations.get(year) ?? this.regular;
  }

  /** The quantity of a year's first period. */
  startOf(year: number): number {
    let quantity = (year - BASE_YEAR) * this.regular;
    for (const [other, count] of this.deviations) {
      if (other >= Math.min(year, BASE_YEAR) && other < Math.max(year, BASE_YEAR)) {
        quantity += Math.sign(year - BASE_YEAR) * (count - this.regular);
      }
    }
    return quantity;
  }

  /** NaN for a quantity that cannot be counted. */
  yearOf(quantity: number): number {
    if (!Number.isSafeInteger(Math.floor(quantity))) {
      return Number.NaN;
    }

    // the guess is off only by what the deviating years add up to
    let year = BASE_YEAR + Math.floor(quantity / this.regular);
    while (this.startOf(year) > quantity) {
      year--;
    }
    while (this.startOf(year + 1) <= quantity) {
      year++;
    }
    return year;
  }

  /** The first year that starts at the quantity or after it. */
  firstYearFrom(quantity: number): number {
    return this.yearOf(Math.ceil(quantity) - 1) + 1;
  }
}

/** A stamp has three digits for its period, and a year without periods would never be left. */
function readCount(value: unknown): number | undefined {
  const count = Math.floor(Number(value));
  return count >= 1 && count <= 999 ? count : undefined;
}

export default FiscalCalendar;
