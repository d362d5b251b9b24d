/*
 * Tests the conversion between fiscal stamps and the running count of periods used on a time axis.
 * A stamp is the year times 1000 plus the period, so 2021005 is the fifth period of 2021. Years
 * may differ in length, which the properties describe, and the helpers below convert with one such
 * set. Most later tests build on the conversion that the round trip establishes.
 */
import { describe, expect, it } from 'vitest';
import { FlatTableDataset } from '../../../../../../src/kaw/viz/api/data/FlatTableDataset.ts';
import FiscalUtil from '../../../../../../src/kaw/viz/framework/common/util/FiscalUtil.ts';
import TimeUtil from '../../../../../../src/kaw/viz/framework/common/util/TimeUtil.ts';
import { PropertyManager } from '../../../../../../src/kaw/viz/framework/property/PropertyManager.ts';

function propertiesWith(fiscal: object): PropertyManager {
  const properties = new PropertyManager();
  properties.add({ timeAxis: { fiscal: { defaultValue: fiscal }, levels: ['fiscal_period'] } });
  return properties;
}

const properties = propertiesWith({
  periodNumbers: { regular: 12, deviations: { 1968: 4, 1969: 16, 1970: 10, 2021: 13 } },
});
/**
 * A failed conversion becomes NaN, which unlike null is not turned into 0 by Number and so cannot
 * pass for the first period.
 */
const quantity = (stamp: number) => FiscalUtil.fiscalToQuantity(stamp, properties) ?? Number.NaN;
const stamp = (value: number | null) =>
  Number(FiscalUtil.quantityToFiscal(value ?? Number.NaN, properties).fiscalString);

describe('FiscalUtil', () => {
  // Only the first date field counts: a fiscal unit on the second does not make the dataset
  // fiscal.
  it.each([
    [['fiscalyearperiod', undefined], true],
    [[undefined, 'fiscalyear'], false],
  ])('goes by the first of the date fields %j', (unitTypes, isFiscal) => {
    const fields = unitTypes.map((timeUnitType, index) => ({
      id: `f${index}`,
      name: `f${index}`,
      semanticType: 'Dimension' as const,
      dataType: 'Date',
      timeUnitType,
    }));

    expect(
      FiscalUtil.isFiscal(new FlatTableDataset({ metadata: { fields }, data: [[2021001, 2021]] })),
    ).toBe(isFiscal);
  });

  it('counts periods without gaps or collisions, before the base year too', () => {
    const stamps: number[] = [];
    // Stepping by one and converting there and back shows that each whole number in the range
    // belongs to exactly one stamp.
    for (let value = quantity(1967001); value < quantity(2023001); value++) {
      stamps.push(stamp(value));
      expect(quantity(stamp(value))).toBe(value);
    }

    const periodsOf = (year: number) =>
      stamps.filter((one) => Math.floor(one / 1000) === year).length;
    expect([1967, 1968, 1969, 1970, 2021, 2022].map(periodsOf)).toEqual([12, 4, 16, 10, 13, 12]);
  });

  it('reads bare years and texts, and refuses periods that a year lacks', () => {
    // A bare year means its first period. Period 13 is refused for 2022, which has the regular
    // twelve, and a text that is no number comes back unchanged.
    expect(
      [2021, '2021001', 2022013, 'soon'].map((value) =>
        FiscalUtil.fiscalToQuantity(value, properties),
      ),
    ).toEqual([quantity(2021001), quantity(2021001), null, 'soon']);
    expect(
      FiscalUtil.fiscalStampToObj(2021, propertiesWith({ unitType: 'fiscalyear' })).fiscalString,
    ).toBe('2021');
  });

  it('takes the default for a count that is not positive', () => {
    // Both counts are replaced by twelve: 25 is two full years after 1970 and one period more,
    // hence the second period of 1972.
    expect(
      FiscalUtil.quantityToFiscal(25, { periodNumbers: { default: 0, 1970: -3 } }).fiscalString,
    ).toBe('1972002');
  });

  it('serves the fiscal levels of the time utilities', () => {
    const value = quantity(2021005);
    const results = [TimeUtil.truncate, TimeUtil.ceil, TimeUtil.nextDateByLevel].map((operation) =>
      operation(value, 'fiscal_year', false, properties),
    );

    // 2021 has thirteen periods, so the year ends with 2021013.
    expect(results.map(stamp)).toEqual([2021001, 2021013, 2022001]);
    expect(FiscalUtil.hasFiscalLevel(properties)).toBe(true);
    // 1970 has ten periods and 1971 twelve, so years start at 0, 10 and 22. Without the properties
    // they start at 0 and 12.
    expect(TimeUtil.getTickCount('fiscal_year', 0, 23, false, properties)).toBe(3);
    expect(TimeUtil.getTickCount('fiscal_year', 0, 23)).toBe(2);
  });

  it('picks ticks', () => {
    const [start, end] = [quantity(2020001), quantity(2026005)];

    // Counting restarts with every year. Period 11 is passed over, being only two periods before
    // the next year in 2020 and three in 2021, less than the step of five.
    expect(FiscalUtil.pickPeriodValues(start, end, 5, 5, null, properties).map(stamp)).toEqual([
      2020001, 2020006, 2021001, 2021006, 2022001,
    ]);
    expect(FiscalUtil.pickYearValues(start, end, 2, 3, properties).map(stamp)).toEqual([
      2020001, 2022001, 2024001,
    ]);
    // Half a period after its start, 2020 no longer qualifies, so the steps of five begin with
    // 2021. The 0 sets no maximum.
    expect(FiscalUtil.pickYearValues(start + 0.5, end, 5, 0, properties).map(stamp)).toEqual([
      2021001, 2026001,
    ]);
  });

  it('removes a parsed value from a copy of the data', () => {
    // Deleting from a frozen object throws in a module, so the method has to put a changed copy
    // into the record.
    const data = Object.freeze({ period: 2021001, 'period.parsedValue': 0 });
    const record = { data: [{ data }] };
    FiscalUtil.removeParsedValues(record);

    expect(record.data[0].data).toEqual({ period: 2021001 });
  });
});
