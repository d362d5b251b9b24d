/*
 * Takes each registered cartesian chart type, and two more on a time axis, through six small data
 * sets. A chart is created once with the first set and then updated in place, so traces that one
 * set leaves behind would show in the checks of the next. After each update the drawing must hold
 * no broken number and no faulty text.
 */
import { expect, test } from 'vitest';
import cartesianChartTypes from '../../../../../src/kaw/viz/chart/metadata/cartesianChartTypes.ts';
import { createChart, dataOf, pictureOf } from '../../../../support/charts.ts';
import { textFaults } from '../../../../support/chartTexts.ts';

const SAMPLES = [[300, 120, 510], [7], [null, -40, 25, null], [0, 0], [], [null]];

function bindingsOf(type: string): Record<string, string[]> {
  const axis = { [type.includes('timeseries') ? 'timeAxis' : 'categoryAxis']: ['day'] };
  if (type.includes('bullet')) {
    return { ...axis, actualValues: ['a'], targetValues: ['b'] };
  }
  if (type.includes('waterfall')) {
    return { ...axis, valueAxis: ['a'] };
  }
  const values: Record<string, string[]> = type.includes('dual')
    ? { valueAxis: ['a'], valueAxis2: ['b'] }
    : { valueAxis: ['a', 'b'] };
  return { ...axis, color: ['measureNames'], ...values };
}

test.each([...Object.keys(cartesianChartTypes), 'timeseries_waterfall', 'timeseries_bullet'])(
  'a small %s chart stays sound through ordinary, single, missing, equal and no values',
  (type) => {
    const size: [number, number] = [320, 180];
    // A missing value stays null in b and 0 stays 0, while 300 gives 150. The day has room for one
    // digit, so a sample may hold at most nine values.
    const dataFor = (values: (number | null)[]) => ({
      type,
      rows: values.map((a, index) => ({ day: `2024-01-0${index + 1}`, a, b: a && a / 2 })),
      bindings: bindingsOf(type),
      fields: type.includes('timeseries') ? { day: { dataType: 'Date' } } : undefined,
    });
    const properties = { title: { visible: false }, plotArea: { dataLabel: { visible: true } } };
    const { chart, svg } = createChart({ ...dataFor(SAMPLES[0]), size, properties });

    for (const values of SAMPLES) {
      chart.update(dataOf(dataFor(values)));
      expect(pictureOf(svg, size)).not.toMatch(/NaN|undefined|Infinity/);
      expect(textFaults(svg, size)).toEqual([]);
      // Zero counts as a value: [0, 0] needs data points, while [null] and [] must show none.
      expect(svg.querySelector('.v-datapoint') !== null).toBe(
        values.some((value) => value !== null),
      );
    }
  },
);
