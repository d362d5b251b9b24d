/*
 * Supplies tick values and label texts for fiscal time, in periods and in years. The name of a
 * stored level is the key of its unit in the dictionary, and its step steers that unit's `values`.
 * Both units clip to the same span.
 */
import Constants from '../../../../framework/common/util/Constants.ts';
import FiscalUtil from '../../../../framework/common/util/FiscalUtil.ts';
import type { LevelCatalogue, LevelUnit, TimeAxisContext } from './types.ts';

const { PERIOD, YEAR } = Constants.FISCAL;

const periods: LevelUnit = {
  window: 4,
  values({ step }, context, maxCount) {
    // the steps begin anew in each year, so they are counted from there
    const [from, to] = spanOf(context);
    // Counting from the window's own first period would let the ticks of a longer step change as
    // the window scrolls. The filter below drops what this adds before the window.
    const first = step > 1 ? FiscalUtil.fiscalYearFloor(from, context.properties) : from;

    return FiscalUtil.pickPeriodValues(first, to, step, null, null, context.properties)
      .filter((value) => value >= from)
      .slice(0, maxCount);
  },
  format: ({ value }, { properties }) => ({
    text: String(FiscalUtil.quantityToFiscal(value, properties).fiscalPeriod).padStart(3, '0'),
  }),
};

const years: LevelUnit = {
  window: 5,
  values({ step }, context, maxCount) {
    const { start, categoryLook, properties } = context;
    const [from, to] = spanOf(context);
    // With labels between ticks, the year that the window cuts into needs its opening tick, so the
    // bounds go back to its beginning.
    const floor = (value: number) =>
      categoryLook ? FiscalUtil.fiscalYearFloor(value, properties) : value;

    // Counted from the axis start, not from the window, so that steps of five years do not shift
    // with scrolling.
    return FiscalUtil.pickYearValues(floor(start), to, step, null, properties)
      .filter((value) => value >= floor(from))
      .slice(0, maxCount);
  },
  format: ({ value }, { properties }) => ({
    text: String(FiscalUtil.quantityToFiscal(value, properties).fiscalYear),
  }),
};

/** The levels of an axis whose values count fiscal periods. */
const fiscalLevels: LevelCatalogue = {
  levelStore: [
    { id: 'periods_1', name: PERIOD, step: 1 },
    { id: 'periods_2', name: PERIOD, step: 2, base: ['periods_1'] },
    { id: 'periods_3', name: PERIOD, step: 3, base: ['periods_1'] },
    { id: 'periods_6', name: PERIOD, step: 6, base: ['periods_1', 'periods_3'] },
    { id: 'years_1', name: YEAR, step: 1 },
    { id: 'years_5', name: YEAR, step: 5, base: ['years_1'] },
  ],
  levelDict: new Map([
    [PERIOD, periods],
    [YEAR, years],
  ]),
};

/**
 * Start 10, end 50 and a limit from 0 to 30 give [10, 30].
 */
function spanOf({ start, end, limit }: TimeAxisContext): number[] {
  return limit ? [Math.max(start, limit[0]), Math.min(end, limit[1])] : [start, end];
}

export default fiscalLevels;
