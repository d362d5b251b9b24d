/*
 * Checks how the values of tooltip rows become text: measures with units, shares and format
 * strings, and times. TooltipUtils.format writes its result into the rows it is given, so the
 * helper calls it and then reads the values back from the same rows.
 */
import { expect, it } from 'vitest';
import TooltipUtils from '../../../../../src/kaw/viz/chart/behavior/config/tooltip/TooltipUtils.ts';
import type {
  TooltipRow,
  TooltipRows,
} from '../../../../../src/kaw/viz/chart/behavior/config/tooltip/types.ts';
import { tooltipProperties } from './tooltips.ts';

const PLAIN: TooltipRow = { id: 'Sales', type: 'Measure', value: 30, unit: 'kg' };
const SHARE: TooltipRow = {
  ...PLAIN,
  bothValue: { value: 30, percentage: 0.25, primaryKey: 'value' },
};
/**
 * Months count from 0, so 2 is March, as the expected "2024-03" shows.
 */
const DAY = Date.UTC(2024, 2, 5);

function format(rows: TooltipRows, tooltip: object = {}, withoutUnit?: boolean): unknown[] {
  TooltipUtils.format({ data: rows }, tooltipProperties(tooltip), undefined, withoutUnit);
  return rows.map(({ value }) => value);
}

// A format from the properties wins over the row's own if it is text or has an entry for the row's
// id. An entry for Other or the number 7 is passed over, and "0.00" of the row gives 30.00. In a
// pair the first is for the value, the second for the share.
it.each<[TooltipRow, string | null, unknown, string]>([
  [PLAIN, 'value', null, '30 kg'],
  [{ ...PLAIN, value: 0 }, 'percentage', ['0.0', '0%'], '0.0 kg'],
  [{ ...PLAIN, formatString: '0.00' }, 'value', { Other: '0.0' }, '30.00 kg'],
  [{ ...PLAIN, formatString: '0.00' }, 'value', { Sales: '0.0' }, '30.0 kg'],
  [{ ...PLAIN, formatString: '0.00' }, 'value', 7, '30.00 kg'],
  [{ ...PLAIN, value: 2.5e9 }, 'value', '0.0u', '2.5B kg'],
  [SHARE, 'value', null, '30 kg'],
  [SHARE, null, null, '30'],
  [SHARE, 'percentage', null, '25.00%'],
  [SHARE, 'percentage', '0.0%', '25.0%'],
  [SHARE, 'percentage', { Sales: ['0.0', '0%'] }, '25%'],
  [SHARE, 'valueAndPercentage', '0.0', '30.0 kg (25.00%)'],
  [SHARE, 'valueAndPercentage', ['0.0', '0%'], '30.0 kg (25%)'],
])('formats a measure, case %#', (row, type, formatString, text) => {
  // The row is copied because format overwrites its value, and the cases share PLAIN and SHARE.
  expect(format([{ ...row }], { bodyMeasureValue: { type }, formatString })).toEqual([text]);
});

it('leaves out the unit on request, and counts only measures with a value to find the time stamp', () => {
  const stamp = { ...PLAIN, value: DAY, formatString: ['yyyy'] };
  // The row without a value is not counted, so the time measure with index 1 is the third row, not
  // the second.
  const rows = Object.assign([{ ...PLAIN, value: null }, { ...PLAIN }, stamp], { timeMeasure: 1 });

  expect(format(rows, {}, true)).toEqual([null, '30', '2024']);
});

// The numeric format "0.0" does not apply to a time, so the row's own is used. An entry for the id
// Date does apply. Text that is no time is reported as invalid unless a display text is present.
it.each<[TooltipRow, unknown, object]>([
  [{ value: DAY, formatString: 'yyyy' }, '0.0', { day: '2024' }],
  [{ value: DAY, formatString: 'yyyy' }, { Date: 'yyyy-MM' }, { day: '2024-03' }],
  [{ value: 'soon' }, null, { day: 'Invalid date' }],
  [{ value: 'soon', 'value.d': 'Spring' }, null, { day: 'Spring' }],
])('formats a time, case %#', (row, formatString, text) => {
  const time: TooltipRow = { id: 'Date', type: 'Dimension', ...row };
  expect(format(Object.assign([time], { timeDimensions: [0] }), { formatString })).toEqual([text]);
});
